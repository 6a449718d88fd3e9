// Metal, plastic, rubber and paint.
#ifdef VERTEX

centroid out vec3 place;
centroid out vec3 normal;
out vec3 inMesh;  // place and normal within the mesh: the grain moves with it
out vec3 facing;

void main() {
    place = (toWorld * vec4(position, 1.0)).xyz;
    normal = turn * direction;
    inMesh = position;
    facing = direction;
    gl_Position = toScreen * vec4(place, 1.0);
}

#else

uniform vec4 _Color;        // what it scatters
uniform vec4 _SpecColor;    // what it mirrors when seen straight on
uniform float _Rough;       // 0 for a mirror, 1 for chalk
uniform float _Grain;       // how deep the grain is
uniform float _GrainScale;  // how often the grain's picture repeats to one unit
uniform float _Wear;        // how bright its edges are rubbed
centroid in vec3 place;
centroid in vec3 normal;
in vec3 inMesh;
in vec3 facing;

const float kEdge = 170.0;  // how far the surface turns along one unit, where an edge begins

#ifdef CHIPS
// How much of a chip lies there, from 0 to 1. Each cell of a grid has one: a splinter or a flake with straight
// edges, turned its own way, and paler or darker.
float chips(vec2 place) {
    const float kCells = 56.0;  // along one unit
    vec2 at = place * kCells;
    float blur = 0.5 * length(fwidth(at));  // what is thinner than a pixel gets wider and fainter
    float most = 0.0;
    for (int i = 0; i < 9; ++i) {
        vec2 cell = floor(at) + vec2(i % 3 - 1, i / 3 - 1);
        vec3 dice = fract(sin(cell.x * vec3(127.1, 269.5, 419.2) + cell.y * vec3(311.7, 183.3, 371.9)) * 43758.5453);
        vec2 away = at - cell - dice.xy;
        vec2 way = vec2(cos(6.2832 * dice.z), sin(6.2832 * dice.z));
        vec2 within = vec2(dot(away, way), dot(away, vec2(-way.y, way.x)));
        float share = fract(dice.x * 17.0 + dice.y * 5.0);
        vec2 size = vec2(mix(0.16, 0.95, share * share), mix(0.08, 0.34, dice.y * dice.x));
        vec2 beside = abs(vec2(within.x + 0.5 * within.y, within.y)) / (size + blur);
        float chip = 1.0 - max(beside.x, beside.y);
        float pale = mix(0.2, 1.0, fract(dice.z * 23.0));
        most = max(most, smoothstep(0.0, 0.25, chip) * pale * size.y / (size.y + blur));
    }
    return most;
}
#endif

void main() {
    vec3 grain = texture(noise, sideOf(inMesh, facing) * _GrainScale).xyz;
    vec3 n = normalize(normal + (grain.xyx - 0.5) * _Grain);

    vec3 turnsAcross = dFdx(facing);
    vec3 turnsDown = dFdy(facing);
    float turns = dot(turnsAcross, turnsAcross) + dot(turnsDown, turnsDown);
    // Grooves finer than a pixel flicker as their mirrored light comes and goes. Where the normal turns by a
    // right angle or more within a pixel, that mirrors as a rougher surface does. Thin rods turn less and stay
    // bright.
    float spread = _Rough * _Rough;
    float rough = sqrt(sqrt(spread * spread + clamp(0.25 * turns - 0.5, 0.0, 0.18)));

    // Edges that stand out are rubbed here and there; hollow ones keep their finish. Those finer than a pixel
    // would be dotted lines.
    vec3 across = dFdx(inMesh);
    vec3 down = dFdy(inMesh);
    float bend = (dot(turnsAcross, across) + dot(turnsDown, down)) / (dot(across, across) + dot(down, down));
    float worn = _Wear * clamp(bend / kEdge - 1.0, 0.0, 1.0) * smoothstep(0.3, 0.65, grain.z) * min(4.0 / max(turns, 0.1), 1.0);
    vec3 mirrors = mix(linear(_SpecColor.rgb), vec3(0.3, 0.29, 0.28), worn);
    vec3 scatters = linear(_Color.rgb);
#ifdef MOTTLED
    mirrors *= mix(vec3(0.56, 0.66, 0.86), vec3(1.2, 1.04, 0.82), smoothstep(0.26, 0.66, grain.z));
#endif
#ifdef CHIPS  // of a lighter wood, pressed into it
    scatters = mix(scatters * 0.9, scatters * 1.7 + 0.008, chips(sideOf(inMesh, facing)));
#endif
#if defined(CHEQUERED) || defined(RIBBED)
    vec4 cuts = grooves(inMesh, facing);
    n = normalize(n + cuts.xyz);
    mirrors *= 1.0 - cuts.w;
    scatters *= 1.0 - cuts.w;
#endif
    vec3 light = surfaceLight(place, n, scatters, mirrors, rough);
    colour = vec4(develop(light), 1.0);
}

#endif
