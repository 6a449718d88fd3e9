// Paints boards that lie side by side, seen from above. Holds the square root of the colour, and in alpha how
// smooth the varnish lies. Repeats in both directions.
#ifdef VERTEX

out vec2 spot;
void main() {
    spot = coverPicture() * 0.5 + 0.5;
}

#else

uniform vec4 _Light;    // the wood grown in spring
uniform vec4 _Dark;     // and in autumn
uniform float _Boards;  // how many
uniform float _Rings;   // years across a board
uniform float _Wild;    // how far the rings wander
uniform float _Pores;   // how dark the pores are
in vec2 spot;

void main() {
    float across = spot.y * _Boards;
    int board = int(floor(across));
    float inside = across - float(board);
    float chance = dice(ivec2(board, 7));
    float along = spot.x + chance;

    // Each board is cut through a trunk of its own: rings lie around a heart that wanders lengthwise.
    ivec2 long_ = ivec2(3, 1 << 20);
    float row = float(board) * 37.0 + inside * 1.5;
    float wander = randomField(vec2(along * 3.0, row), long_) +
                   0.5 * randomField(vec2(along * 6.0, row * 2.3 + 91.0), ivec2(6, 1 << 20));
    float heart = inside - 0.5 - (chance - 0.5) * 1.6;
    float depth = sqrt(heart * heart + 0.02 + 0.25 * wander * wander * _Wild);
    float years = depth * _Rings + 0.35 * randomField(vec2(along * 24.0, row * 12.0), ivec2(24, 1 << 20));
    float season = fract(years);
    float late = smoothstep(0.15, 0.9, season) * (1.0 - smoothstep(0.93, 1.0, season));
    late *= 0.6 + 0.4 * dice(ivec2(int(floor(years)), board));

    float fibre = randomField(vec2(along * 20.0, spot.y * 700.0), ivec2(20, 700));
    float fine = randomField(vec2(along * 70.0, spot.y * 2048.0), ivec2(70, 2048));
    float cloud = randomField(vec2(along * 4.0, row * 3.0), ivec2(4, 1 << 20));
    float pores =
        smoothstep(0.74, 1.0, randomField(vec2(along * 60.0, spot.y * 1500.0 + 0.5), ivec2(60, 1500)));

    float tone = late * 0.62 + (fibre - 0.5) * 0.4 + (fine - 0.5) * 0.2 + (cloud - 0.4) * 0.35;
    vec3 wood = mix(_Light.rgb, _Dark.rgb, clamp(tone, 0.0, 1.0));
    wood *= 0.86 + 0.28 * dice(ivec2(board, 3));
    wood *= 1.0 - pores * _Pores * (1.0 - 0.6 * late);
    float gap = min(inside, 1.0 - inside) / _Boards;  // to the nearest edge, as a share of the picture
    float joint = smoothstep(0.0004, 0.0016, gap);
    wood *= mix(0.12, 1.0, joint) * (1.0 + 0.15 * (smoothstep(0.004, 0.0016, gap) * joint));
    colour = vec4(wood, joint * (1.0 - 0.5 * pores));
}

#endif
