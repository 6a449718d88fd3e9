// The table top: boards under a dull finish, or GLOSSY, under a varnish that mirrors a sky.
#ifdef VERTEX

out vec3 place;
out vec3 normal;

void main() {
    place = (toWorld * vec4(position, 1.0)).xyz;
    normal = turn * direction;
    gl_Position = toScreen * vec4(place, 1.0);
}

#else

uniform sampler2D _MainTex;
uniform vec4 _Color;
#ifdef GLOSSY
uniform samplerCube _ReflectTex;
uniform vec4 _ReflectColor;  // what the varnish mirrors when seen straight on
uniform vec4 _SpecColor;     // how bright the sun glints
#endif
in vec3 place;
in vec3 normal;

const float kPicture = 4.0;    // how far it reaches before it repeats
const float kPool = 4.0;       // how far from the middle of the table the light reaches

void main() {
    vec3 n = normalize(normal);
    vec2 spot = n.y > 0.5 ? place.xz : abs(n.x) > 0.5 ? place.zy : place.xy;
    vec4 wood = texture(_MainTex, spot / kPicture);

    // What stands in the sun's way around here tells how soft its shadow is, and keeps out light from
    // elsewhere.
    vec3 inMap = (toShadow * vec4(place, 1.0)).xyz;
    vec2 near = textureLod(shade, inMap.xy, shadeSteps.y).rg;
    float tall = near.g / max(near.r, 0.03) * kTallest;
    float level = min(log2(max(tall * shadeSteps.x, 1.0)), shadeSteps.y);  // none reaches farther
    float lit = 1.0 - textureLod(shade, inMap.xy, level).r;
    float open = 1.0 - 0.75 * near.r * (1.0 - min(tall * 2.0, 0.8));

    // The lamp hangs over the middle of the table.
    vec3 away = (place - toWorld[3].xyz) / kPool;
    lit /= 1.0 + dot(away, away);

    vec3 around = mix(kBelow, kAbove, n.y * 0.5 + 0.5);
    vec3 sunlight = kSunColour * (max(dot(n, sun.xyz), 0.0) * lit);
    vec3 light = linear(wood.rgb * _Color.rgb) * (around * open + sunlight + flashLight(place, n));
#ifdef GLOSSY
    vec3 view = normalize(eye.xyz - place);
    vec3 mirrored = reflect(-view, n);
    float rim = 1.0 - max(dot(n, view), 0.0);
    vec3 mirror = linear(_ReflectColor.rgb);
    mirror += (1.0 - mirror) * (rim * rim * rim * rim * rim);
    vec3 glint = linear(_SpecColor.rgb) * kSunColour * (lit * pow(max(dot(mirrored, sun.xyz), 0.0), 24.0));
    light += wood.a * open * (mirror * skyLight(_ReflectTex, mirrored, 2.0) + glint);
#endif
    colour = vec4(develop(light), 1.0);
}

#endif
