// Paints a picture of one colour.
#ifdef VERTEX

void main() {
    coverPicture();
}

#else

uniform vec4 _Color;
void main() {
    colour = _Color;
}

#endif
