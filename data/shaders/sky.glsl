// The backdrop, behind everything.
#ifdef VERTEX

uniform mat4 fromScreen;
out vec3 towards;

void main() {
    vec2 corner = coverPicture();
    towards = (fromScreen * vec4(corner, 1.0, 1.0)).xyz;
}

#else

uniform samplerCube _Tex;
in vec3 towards;
void main() {
    colour = vec4(develop(skyLight(_Tex, towards, 2.0)), 1.0);
}

#endif
