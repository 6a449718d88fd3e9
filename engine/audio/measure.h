// What a sound is like, in figures.
#pragma once

#include <cstdint>
#include <vector>

struct Measures {
    float peak = 0;      // dB, 0 being the most there is
    float loudness = 0;  // dB, of its loudest 50 ms; low tones count less, as they do for the ear
    float attack = 0;    // ms from its beginning until it is nearly at its peak
    float decay = 0;     // dB between its first 2 ms and what is left of it after 35 to 50 ms
    float tone = 0;      // Hz, the loudest of those in which it rings on
};

// Of a sound as `render` makes it.
Measures measure(const std::vector<int16_t>& samples);
