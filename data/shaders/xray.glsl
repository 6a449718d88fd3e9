// See-through like glass: clear where one looks straight at it, denser towards its outline. PLAIN: one flat
// colour. DEPTH: none.
#ifdef VERTEX

centroid out vec3 place;
centroid out vec3 normal;

void main() {
    place = (toWorld * vec4(position, 1.0)).xyz;
    normal = turn * direction;
    gl_Position = toScreen * vec4(place, 1.0);
}

#elif defined(DEPTH)

void main() {}

#else

#ifdef PLAIN
uniform sampler2D _MainTex;
#else
uniform vec4 _XrayColor;
uniform float _Inside;  // how dense it is straight on
uniform float _Rim;     // how far the dense outline reaches inwards
uniform float _Glow;    // how far it shines by itself, so that it is seen in the dark inside of another
uniform float _Edge;    // how bright its outline is
uniform float _Tints;   // how far parts differ in colour
uniform float tint;     // that of this part, -1 to 1

const float kMostGleam = 0.4;
const vec3 kWarm = vec3(1.0, 0.72, 0.2);
const vec3 kCold = vec3(0.68, 0.58, 1.0);
#endif
centroid in vec3 place;
centroid in vec3 normal;

void main() {
#ifdef PLAIN
    colour = texture(_MainTex, vec2(0.5));
    colour.rgb *= colour.a;
#else
    vec3 n = normalize(normal);
    vec3 view = normalize(eye.xyz - place);
    float rim = 1.0 - abs(dot(n, view));
    float clear = 1.0 - _Inside;
    float density =
        (1.0 - clear * clear * (1.0 - pow(rim, 0.6 / max(_Rim, 0.01)))) * _XrayColor.a;  // through two walls
    vec3 shine = min(0.5 + 6.0 * _XrayColor.rgb, 1.0);
    shine = mix(shine, tint < 0.0 ? kWarm : kCold, abs(tint) * _Tints);
    // A flat wall that mirrors the window may shine, but stays see-through.
    vec3 gleam = min(skyLight(studio, reflect(-view, n), 1.0) * (0.08 + 1.2 * rim), kMostGleam) * shine * density;
    // Outlines, and the rounded edges between faces.
    float edge = _Edge * max(smoothstep(0.4, 1.0, rim), min(2.0 * length(fwidth(n)), 1.0));
    colour = vec4(_XrayColor.rgb * density + gleam + (_Glow + edge) * shine, density);
#endif
}

#endif
