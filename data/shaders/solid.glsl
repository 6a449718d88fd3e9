// Metal, plastic, rubber and paint.
#ifdef VERTEX

out vec3 place;  // within the mesh, so that the grain moves with it
out vec3 normal;

void main() {
    place = position;
    normal = direction;
    gl_Position = toScreen * (toWorld * vec4(position, 1.0));
}

#else

uniform vec4 _Color;        // what it scatters
uniform vec4 _SpecColor;    // what it mirrors when seen straight on
uniform float _Rough;       // 0 for a mirror, 1 for chalk
uniform float _Grain;       // how deep the grain is
uniform float _GrainScale;  // how often the grain's picture repeats to one unit
in vec3 place;
in vec3 normal;

void main() {
    vec4 grain = texture(noise, sideOf(place, normal) * _GrainScale) - 0.5;
    vec3 world = (toWorld * vec4(place, 1.0)).xyz;
    vec3 n = normalize(turn * normal + grain.xyx * _Grain);

    float rough = clamp(_Rough * (1.0 + 0.15 * grain.z), 0.05, 1.0);
    colour = vec4(develop(surfaceLight(world, n, linear(_Color.rgb), linear(_SpecColor.rgb), rough)), 1.0);
}

#endif
