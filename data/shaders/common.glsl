// What all shaders share; it comes before each of them. Space is left-handed, y up. Light is reckoned in
// linear values, and colours of materials are on the screen's scale, which `linear` takes them from.
precision highp float;
precision highp int;
precision highp sampler2D;
precision highp sampler2DShadow;
precision highp samplerCube;

layout(std140) uniform Frame {
    mat4 toScreen;    // from the world
    mat4 toShadow;    // from the world to the shadow map: across, up and depth, each 0 to 1
    vec4 eye;         // where it is
    vec4 sun;         // the direction towards it
    vec4 flash;       // where it is, and its power
    vec4 flashColour;
    vec4 shadeSteps;  // how wide a shadow's edge is for each unit of height, in points of the table's shade; its
                      // levels that tell of a place's wide surroundings, and of its near ones; the table's height
};

uniform mat4 toWorld;  // from the mesh
uniform mat3 turn;     // the same for directions that stand on a surface

const vec3 kSunColour = vec3(1.85, 1.76, 1.63);
const vec3 kAbove = vec3(0.22, 0.222, 0.228);  // light from all around; from below the lit table throws it back
const vec3 kBelow = vec3(0.16, 0.133, 0.11);

const float kTallest = 1.0;  // higher things shade the table as if they were this high

vec3 linear(vec3 colour) {
    return colour * colour;
}

#ifdef VERTEX

layout(location = 0) in vec3 position;
layout(location = 1) in vec3 direction;

// One triangle that covers the picture; gives the corner's place, -1 to 1 within the picture.
vec2 coverPicture() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    gl_Position = vec4(corner, 1.0, 1.0);
    return corner;
}

#else

uniform sampler2DShadow shadowMap;
uniform sampler2D shade;
uniform samplerCube studio;
uniform sampler2D noise;
layout(location = 0) out vec4 colour;

// From light to the screen: bright parts roll off as on film. The curve holds the screen's gamma.
vec3 develop(vec3 light) {
    vec3 x = max(vec3(0.0), light - 0.004);
    return (x * (6.2 * x + 0.5)) / (x * (6.2 * x + 1.7) + 0.06);
}

// Skies hold the square root of their light, so that its dark parts keep enough steps.
const float kSkyRange = 16.0;
const float kSkyLevels = 7.0;  // the level seen in the roughest mirror
const float kSkyNear = 0.3;    // how fast what is mirrored changes along a flat face: the room is not far away
const float kGlare = 0.55;     // the most that a surface mirrors: dark metal may shine, bright metal doesn't burn out
vec3 skyLight(samplerCube sky, vec3 towards, float level) {
    vec3 stored = textureLod(sky, towards, level).rgb;
    return stored * stored * kSkyRange;
}

const float kDeepest = 0.25;  // units below a thing held over the table: what lies lower counts no more
const float kHollow = 0.5;    // how much light the deepest hollow loses
const float kRidge = 0.25;    // and how much is won by what stands out farthest
const float kSteep = 0.05;    // where half of that is reached

// The lit table throws some of it back onto what faces away: beside bright wood that would look cut out in black.
const float kThrownBack = 0.1;
vec3 flashLight(vec3 place, vec3 normal) {
    vec3 way = flash.xyz - place;
    float square = dot(way, way) + 0.02;
    return flashColour.rgb * (flash.w * max(kThrownBack, dot(normal, way) * inversesqrt(square) + 0.2) / square);
}

// How bright a place is for what lies around it: hollows lose light, and what stands out catches it.
float reliefLight(float height, vec2 inMap) {
    height = min(height, kTallest);
    vec2 near = textureLod(shade, inMap, shadeSteps.z).rg;
    float beside = max(height - kDeepest, 0.0) * (1.0 - near.r);
    float relief = height - near.g * kTallest - beside;
    return 1.0 + (relief < 0.0 ? kHollow : kRidge) * relief / (kSteep + abs(relief));
}

// The light a thing sends to the eye from a place in the world: what it scatters, and what it mirrors.
vec3 surfaceLight(vec3 place, vec3 normal, vec3 scatters, vec3 mirrors, float rough) {
    vec3 view = normalize(eye.xyz - place);
    float straight = dot(normal, view);
    vec3 mirrored = 2.0 * straight * normal - view;
    float rim = 1.0 - abs(straight);  // smoothed normals may face away a little
    rim *= rim;
    mirrors += (1.0 - mirrors) * (rim * rim * rim * (1.0 - rough));

    // Looked up a little above the surface, so that it does not shade itself; twice for a softer edge.
    vec3 inMap = (toShadow * vec4(place + normal * 0.008, 1.0)).xyz;
    vec3 step_ = vec3(0.6, 0.3, 0.0) / float(textureSize(shadowMap, 0).x);
    float lit = 0.5 * (texture(shadowMap, inMap + step_) + texture(shadowMap, inMap - step_));
    vec3 sunlight = kSunColour * (lit * max(dot(normal, sun.xyz), 0.0));
    float spread = rough * rough;
    float half_ = dot(normal, normalize(view + sun.xyz));
    float d = half_ * half_ * (spread * spread - 1.0) + 1.0;
    float glint = 0.065 * spread * spread * spread / (d * d);

    vec3 around = mix(kBelow, kAbove, normal.y * 0.5 + 0.5);
    vec3 seen = skyLight(studio, mirrored + kSkyNear * place, rough * kSkyLevels) + sunlight * glint;
    vec3 glare = mirrors * seen;
    glare *= kGlare / max(max(glare.r, glare.g), max(glare.b, kGlare));
    vec3 light = scatters * (around + sunlight) + glare;
    return light * reliefLight(place.y - shadeSteps.w, inMap.xy) + scatters * flashLight(place, normal) +
           mirrors * flashLight(place, mirrored);
}

// The place on the side that the surface mostly faces, with x along the mesh wherever it can be.
vec2 sideOf(vec3 place, vec3 normal) {
    vec3 facing = abs(normal);
    return facing.y > max(facing.x, facing.z) ? place.xz : facing.x > facing.z ? place.zy : place.xy;
}

#if defined(CHEQUERED) || defined(RIBBED)

uniform float _Pitch;  // how far it is from groove to groove
uniform float _Lean;   // how far the grip goes along the mesh's x axis for each step up

const float kDeep = 0.55;

// Fine grooves: RIBBED, straight across a grip, or CHEQUERED, crossing each other. Gives how the surface
// leans within them, and how dark they are. From afar, where they are finer than two pixels, they are only that.
vec4 grooves(vec3 place, vec3 normal) {
    vec2 spot = sideOf(place, normal) / _Pitch;
    float pixel = length(fwidth(spot)) * 0.7;
    float seen = 1.0 - smoothstep(0.3, 0.55, pixel);
    float sharp = 1.0 / (0.35 + 3.0 * pixel);
    vec2 along = normalize(vec2(_Lean, 1.0));
#ifdef RIBBED
    vec2 ways[1] = vec2[1](along);
#else
    vec2 across = vec2(along.y, -along.x);
    vec2 ways[2] = vec2[2](0.5 * along + 0.866 * across, 0.5 * along - 0.866 * across);
#endif
    vec2 lean = vec2(0.0);
    float dark = 0.0;
    for (int i = 0; i < ways.length(); i++) {
        float groove = 6.2832 * dot(spot, ways[i]);
        lean += ways[i] * clamp(sharp * sin(groove), -1.0, 1.0);
        dark = max(dark, clamp(sharp * (cos(groove) - 0.6), 0.0, 1.0));
    }
    lean *= kDeep * seen;
    vec3 side = abs(normal);
    vec3 tilt = side.y > max(side.x, side.z) ? vec3(lean.x, 0.0, lean.y)
                : side.x > side.z            ? vec3(0.0, lean.y, lean.x)
                                             : vec3(lean, 0.0);
    return vec4(turn * tilt, mix(0.25, dark * 0.8, seen));
}

#endif

// A random number, 0 to 1, always the same for a cell.
float dice(ivec2 cell) {
    uint x = uint(cell.x) * 1597334677u ^ uint(cell.y) * 3812015801u;
    x = (x ^ (x >> 15)) * 2246822519u;
    x = (x ^ (x >> 13)) * 3266489917u;
    return float((x ^ (x >> 16)) & 0xffffffu) / 16777215.0;
}

// Smooth noise, 0 to 1, that repeats after `period` steps in each direction. No place may be negative.
float randomField(vec2 spot, ivec2 period) {
    ivec2 cell = ivec2(floor(spot));
    vec2 f = spot - floor(spot);
    f = f * f * (3.0 - 2.0 * f);
    ivec2 a = cell % period;
    ivec2 b = (a + 1) % period;
    return mix(mix(dice(a), dice(ivec2(b.x, a.y)), f.x), mix(dice(ivec2(a.x, b.y)), dice(b), f.x), f.y);
}

#endif
