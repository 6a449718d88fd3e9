// The sound device, and the voices that play on it at the same time.
#pragma once

#include <AL/al.h>
#include <AL/alc.h>

#include <deque>
#include <limits>
#include <map>
#include <vector>

#include "engine/audio/sound.h"

// So far the device's clock has to be ahead of the game's: always the same, though steps of the game are done
// late, or several at once, and the device mixes a portion at a time. One slow picture makes the next sounds
// late, but after a second nothing of it is left. Clocks count seconds.
class Lead {
public:
    // What happens at that time becomes known when the device has got as far as `mixed`.
    void heed(double time, double mixed);
    double now() const { return lead; }

private:
    static constexpr double kNever = -std::numeric_limits<double>::infinity();

    double lead = 0;
    double excess = 0;         // over what is enough, before it fell
    std::deque<double> most;   // needed in each half of a second, this one first
    double halfEnds = kNever;  // by the device's clock
    double heeded = kNever;
};

class Voices {
public:
    // Leave the device alone from now on: a copy of the process has none of the threads that serve it.
    static inline bool areOff = false;

    // They play on that device, and close it in the end. To open the usual one can take a while. Without a
    // device all stays silent. One that mixes only when it is told to has to know the format that it mixes.
    explicit Voices(ALCdevice* opened = alcOpenDevice(nullptr), const ALCint* format = nullptr);
    ~Voices();
    Voices(const Voices&) = delete;
    Voices& operator=(const Voices&) = delete;

    // What is played from now on happens at that time, by any clock that goes on evenly. However late that is
    // told, it sounds as long after it as all else.
    void happensAt(double time);
    // When all voices are busy, the one that began first gives way.
    void play(const Clip& clip, float volume, float pitch);
    void setVolume(float volume);
    // The clips that sound now, the oldest first.
    std::vector<const Clip*> playing() const;

private:
    struct Voice {
        ALuint source;
        ALuint silence;  // before a clip that has to wait
        const Clip* clip;
    };

    double mixed() const;

    ALCdevice* device;
    ALCcontext* context = nullptr;
    std::vector<Voice> voices;  // the one that began first comes first
    std::map<const Clip*, ALuint> buffers;
    Lead lead;
    double happening = 0;
};
