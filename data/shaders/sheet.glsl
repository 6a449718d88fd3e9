// A flat picture on the screen. Its colours come multiplied by its alpha.
#ifdef VERTEX

uniform vec4 centreAndScreen;  // in pixels
uniform vec4 sides;            // half its width and half its height, as ways on the screen
out vec2 spot;

void main() {
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    spot = vec2(corner.x, 1.0 - corner.y);
    corner = corner * 2.0 - 1.0;
    vec2 pixel = centreAndScreen.xy + corner.x * sides.xy + corner.y * sides.zw;
    gl_Position = vec4(pixel / centreAndScreen.zw * 2.0 - 1.0, 0.0, 1.0);
}

#else

uniform sampler2D picture;
uniform vec4 tint;
in vec2 spot;
void main() {
    colour = texture(picture, spot) * vec4(tint.rgb * tint.a, tint.a);
}

#endif
