// Paints one side of a sky: a studio with soft lamps under its ceiling, as seen in a more or less rough
// mirror.
#ifdef VERTEX

out vec2 spot;
void main() {
    spot = coverPicture();
}

#else

uniform vec4 _Ceiling;
uniform vec4 _Wall;
uniform vec4 _Floor;
uniform vec4 _Window;      // light of the window, and how wide it is
uniform vec4 _WindowSide;  // where it is: the level direction towards it
// Lamps hang one unit above: where (x, z), and how far they reach from there to the sides; then their light
// and how soft their edges are.
uniform vec4 _Lamp1, _Lamp2, _Lamp3;
uniform vec4 _Light1, _Light2, _Light3;
uniform float roughness;
uniform int face;
in vec2 spot;

const int kRays = 128;

vec3 lamp(vec2 ceiling, vec4 where, vec4 light) {
    vec2 inside = smoothstep(vec2(light.w), vec2(-light.w), abs(ceiling - where.xy) - where.zw);
    return light.rgb * (inside.x * inside.y);
}

vec3 studioLight(vec3 towards) {
    vec3 light =
        mix(_Wall.rgb, towards.y > 0.0 ? _Ceiling.rgb : _Floor.rgb, smoothstep(0.0, 0.7, abs(towards.y)));
    vec2 level = towards.xz / max(length(towards.xz), 0.001);
    float window = smoothstep(1.0 - _Window.w, 1.0, dot(level, _WindowSide.xy));
    light += _Window.rgb * window * smoothstep(0.1, 0.25, towards.y) * smoothstep(0.7, 0.35, towards.y);
    if (towards.y > 0.02) {
        vec2 ceiling = towards.xz / towards.y;
        light +=
            lamp(ceiling, _Lamp1, _Light1) + lamp(ceiling, _Lamp2, _Light2) + lamp(ceiling, _Lamp3, _Light3);
    }
    return light;
}

void main() {
    vec3 towards = normalize(face == 0   ? vec3(1.0, -spot.y, -spot.x)
                             : face == 1 ? vec3(-1.0, -spot.y, spot.x)
                             : face == 2 ? vec3(spot.x, 1.0, spot.y)
                             : face == 3 ? vec3(spot.x, -1.0, -spot.y)
                             : face == 4 ? vec3(spot.x, -spot.y, 1.0)
                                         : vec3(-spot.x, -spot.y, -1.0));
    vec3 side = normalize(cross(towards, abs(towards.y) < 0.9 ? vec3(0, 1, 0) : vec3(1, 0, 0)));
    vec3 up = cross(side, towards);
    float spread = roughness * roughness;
    vec3 sum = vec3(0.0);
    float weight = 0.0;
    for (int i = 0; i < kRays; i++) {
        // The slopes of a rough mirror's little faces, spread evenly over a spiral.
        float part = (float(i) + 0.5) / float(kRays);
        float slope = spread * sqrt(part / (1.0 - part));
        float angle = float(i) * 2.399963;
        vec3 tilted = normalize(towards + slope * (cos(angle) * side + sin(angle) * up));
        vec3 ray = reflect(-towards, tilted);
        float share = max(dot(ray, towards), 0.0);
        sum += studioLight(ray) * share;
        weight += share;
    }
    colour = vec4(sqrt(sum / weight / kSkyRange), 1.0);
}

#endif
