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
centroid in vec3 place;
centroid in vec3 normal;
in vec3 inMesh;
in vec3 facing;

// Grooves finer than a pixel flicker as their mirrored light comes and goes. Where the normal turns by a right
// angle or more within a pixel, that mirrors as a rougher surface does. Thin rods turn less and stay bright.
float roughInPixel() {
    vec3 across = dFdx(facing);
    vec3 down = dFdy(facing);
    float turns = clamp(0.25 * (dot(across, across) + dot(down, down)) - 0.5, 0.0, 0.18);
    float spread = _Rough * _Rough;
    return sqrt(sqrt(spread * spread + turns));
}

void main() {
    vec3 grain = texture(noise, sideOf(inMesh, facing) * _GrainScale).xyx - 0.5;
    vec3 n = normalize(normal + grain * _Grain);
    vec3 light = surfaceLight(place, n, linear(_Color.rgb), linear(_SpecColor.rgb), roughInPixel());
    colour = vec4(develop(light), 1.0);
}

#endif
