// Adds its colour to what is behind it.
#ifdef VERTEX

void main() {
    gl_Position = toScreen * (toWorld * vec4(position, 1.0));
}

#else

uniform vec4 _Color;
void main() {
    colour = vec4(_Color.rgb * _Color.a, 0.0);
}

#endif
