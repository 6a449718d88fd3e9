// Draws what casts shadows into the shadow map, where only depth counts.
#ifdef VERTEX

uniform mat4 toMap;
void main() {
    gl_Position = toMap * vec4(position, 1.0);
}

#else

void main() {}

#endif
