// Stocks and grips of wood. The tree grew along the mesh's x axis.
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

uniform vec4 _Light;  // the wood grown in spring
uniform vec4 _Dark;   // and in autumn
uniform vec4 _SpecColor;
uniform float _Rough;
uniform float _Rings;  // years to one unit
centroid in vec3 place;
centroid in vec3 normal;
in vec3 inMesh;
in vec3 facing;

void main() {
    float wander = texture(noise, inMesh.xz * vec2(0.25, 0.5) + inMesh.y * 0.4).z;
    float fibre = texture(noise, sideOf(inMesh, facing) * vec2(1.0, 4.0)).w;
    float season = fract((length(inMesh.yz - vec2(0.3, 0.2)) + 0.35 * wander) * _Rings);
    float late = smoothstep(0.1, 0.85, season) * (1.0 - smoothstep(0.9, 1.0, season));
    vec3 wood = mix(_Light.rgb, _Dark.rgb, clamp(0.65 * late + 0.7 * (fibre - 0.35), 0.0, 1.0));
    vec3 light = surfaceLight(place, normalize(normal), linear(wood), linear(_SpecColor.rgb), _Rough);
    colour = vec4(develop(light), 1.0);
}

#endif
