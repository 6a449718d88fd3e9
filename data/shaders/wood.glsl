// Stocks and grips of wood. The tree grew along the mesh's x axis.
#ifdef VERTEX

centroid out vec3 place;
centroid out vec3 normal;
out vec3 inMesh;  // the grain moves with the mesh
#ifdef CHEQUERED
out vec3 facing;
#endif

void main() {
    place = (toWorld * vec4(position, 1.0)).xyz;
    normal = turn * direction;
    inMesh = position;
#ifdef CHEQUERED
    facing = direction;
#endif
    gl_Position = toScreen * vec4(place, 1.0);
}

#else

uniform vec4 _Light;  // the wood grown in spring
uniform vec4 _Dark;   // and in autumn
uniform vec4 _SpecColor;
uniform float _Rough;
uniform vec4 _Across;  // the way from layer to layer, up and to the left, and how many lie in one unit
centroid in vec3 place;
centroid in vec3 normal;
in vec3 inMesh;
#ifdef CHEQUERED
in vec3 facing;
#endif

void main() {
    // The grain's picture has 128 streaks along x. They wander a little on their way.
    float sway = texture(noise, vec2(inMesh.x * 0.4, 0.1 * dot(inMesh.yz, vec2(1.0)))).z;
    float layer = dot(inMesh.yz, _Across.xy) + 0.05 * sway;
    float years = texture(noise, vec2(inMesh.x * 0.1, layer * _Across.z / 128.0)).w;
    float fibre = texture(noise, vec2(inMesh.x * 0.5, (inMesh.y + inMesh.z + 0.03 * sway) * 1.3)).w;
    float late = 0.35 * years + 0.65 * fibre + 0.4 * (sway - 0.5);
    vec3 wood = mix(_Light.rgb, _Dark.rgb, smoothstep(0.05, 1.0, late));
    vec3 n = normalize(normal);
    vec3 mirrors = linear(_SpecColor.rgb);
#ifdef CHEQUERED
    vec4 cuts = grooves(inMesh, facing);
    n = normalize(n + cuts.xyz);
    mirrors *= 1.0 - cuts.w;
    wood *= 1.0 - 0.5 * cuts.w;
#endif
    vec3 light = surfaceLight(place, n, linear(wood), mirrors, _Rough);
    colour = vec4(develop(light), 1.0);
}

#endif
