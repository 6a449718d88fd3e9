// Turns the shadow map into what the table needs to know: in red, how much of the sun is hidden; in green,
// the same times the height of what hides it. The first level reads the map, each further one softens the
// last.
#ifdef VERTEX

out vec2 spot;
void main() {
    spot = coverPicture() * 0.5 + 0.5;
}

#else

uniform sampler2D source;
uniform bool isFirst;
uniform vec4 heightInMap;  // the height above the table of a point of the map
in vec2 spot;

void main() {
    vec2 pixel = 1.0 / vec2(textureSize(source, 0));
    vec2 sum = vec2(0.0);
    if (isFirst) {
        for (int i = 0; i < 4; i++) {
            vec2 at = spot + pixel * (vec2(i & 1, i >> 1) - 0.5);
            float depth = texture(source, at).r;
            float height = dot(heightInMap, vec4(at, depth, 1.0));
            sum += depth < 1.0 && height > 0.003 ? vec2(1.0, clamp(height / kTallest, 0.0, 1.0)) : vec2(0.0);
        }
    } else {
        for (int i = 0; i < 4; i++)
            sum += texture(source, spot + pixel * 1.5 * (vec2(i & 1, i >> 1) * 2.0 - 1.0)).rg;
    }
    colour = vec4(sum * 0.25, 0.0, 1.0);
}

#endif
