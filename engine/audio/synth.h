// Makes the samples of a sound from what happens in it: parts strike and rub one another, springs run out,
// gas bursts into the air, and a room answers.
#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

// Times are in ms, frequencies in Hz. Volumes are shares of one another. Gone means 60 dB down.

// A thing that rings when it is touched.
struct Body {
    std::vector<float> modes;  // lowest first
    float ring = 50;           // until the lowest mode has gone
    float damping = 1;         // how much sooner the higher ones go: 0 no sooner, 1 as their frequency rises
    float volume = 1;
};

// Bodies hit each other, once or with rebounds.
struct Strike {
    float at = 0, volume = 1;
    std::vector<Body> bodies;
    float contact = 0.1;  // a soft or heavy touch lasts longer and sounds darker
    float pitch = 1;      // raises or lowers the modes
    int rebounds = 0;
    float gap = 100;   // to the first rebound
    float keep = 0.5;  // what a rebound keeps of the gap and of the force before it
};

// Bodies rub along each other, as the hand speeds up and slows down.
struct Scrape {
    float at = 0, volume = 1;
    std::vector<Body> bodies;
    float length = 50;
    float grain = 0.2;  // between two catches of the rough faces
};

// Noise of a band: gas, grit, sliding cloth.
struct Noise {
    float at = 0, volume = 1;
    float low = 20, high = 20000;
    float rise = 0;
    float fall = 20;  // until it has gone
};

// A wave runs up and down a coil spring. High tones travel more slowly, so each pass comes as a chirp.
struct Wobble {
    float at = 0, volume = 1;
    float pass = 12;   // from end to end and back
    float top = 4000;  // the highest tone that the coil carries
    int passes = 5;
    float keep = 0.6;  // what is left after each pass
};

// The pressure wave of a shot: a jump, then a shallow hollow.
struct Blast {
    float at = 0, volume = 1;
    float length = 0.4;  // until the pressure is down again
};

struct Recipe {
    float length = 100;
    float peak = 0.5;  // the highest sample, 1 being the most there is
    float press = 0;   // how hard the loudest moments are squeezed, as the ear and a microphone do
    float room = 0.1;  // how much comes back from the room
    float echo = 150;  // until the room is quiet
    int takes = 1;     // recordings of the same, each a little different; one is picked by chance
    std::vector<std::variant<Strike, Scrape, Noise, Wobble, Blast>> layers;
};

constexpr int kSampleRate = 44100;

// The same name, recipe and take always give the same samples.
std::vector<int16_t> render(const std::string& name, const Recipe& recipe, int take = 0);
