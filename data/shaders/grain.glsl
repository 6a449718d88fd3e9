// Paints the grain of surfaces: two fields of fine specks, a cloudy one, and streaks.
#ifdef VERTEX

out vec2 spot;
void main() {
    spot = coverPicture() * 0.5 + 0.5;
}

#else

in vec2 spot;

void main() {
    float clouds = 0.0;
    for (int i = 0; i < 4; i++)
        clouds += randomField(spot * float(8 << i) + float(i) * 17.0, ivec2(8 << i)) / float(2 << i);
    colour = vec4(randomField(spot * 128.0, ivec2(128)), randomField(spot.yx * 128.0 + 64.5, ivec2(128)),
                  clouds, randomField(spot * vec2(4.0, 128.0), ivec2(4, 128)));
}

#endif
