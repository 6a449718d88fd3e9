// A soft round spot that faces the eye.
#ifdef VERTEX

uniform vec4 centreAndSize;
uniform vec4 right;
uniform vec4 up;
out vec2 spot;

void main() {
    spot = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    vec3 corner = centreAndSize.xyz + (spot.x * right.xyz + spot.y * up.xyz) * centreAndSize.w * 0.5;
    gl_Position = toScreen * vec4(corner, 1.0);
}

#else

uniform vec4 tint;
in vec2 spot;

void main() {
    float near = max(1.0 - dot(spot, spot), 0.0);
    colour = vec4(tint.rgb * (tint.a * near * near), 0.0);
}

#endif
