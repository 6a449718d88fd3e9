// See-through like glass: clear where one looks straight at it, denser towards its outline. PLAIN: one flat
// colour.
#ifdef VERTEX

centroid out vec3 place;
centroid out vec3 normal;

void main() {
    place = (toWorld * vec4(position, 1.0)).xyz;
    normal = turn * direction;
    gl_Position = toScreen * vec4(place, 1.0);
}

#else

#ifdef PLAIN
uniform sampler2D _MainTex;
#else
uniform vec4 _XrayColor;
uniform float _Inside;  // how dense it is straight on
uniform float _Rim;     // how far the dense outline reaches inwards
uniform float _Glow;    // how far it shines by itself, so that it is seen in the dark inside of another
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
    vec3 tint = min(0.5 + 6.0 * _XrayColor.rgb, 1.0);
    vec3 gleam = skyLight(studio, reflect(-view, n), 1.0) * tint * (0.08 + 1.2 * rim) * density;
    colour = vec4(_XrayColor.rgb * density + gleam + _Glow * tint, density);
#endif
}

#endif
