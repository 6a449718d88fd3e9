// The sound device, and the voices that play on it at the same time.
#pragma once

#include <AL/al.h>
#include <AL/alc.h>

#include <map>
#include <vector>

#include "engine/audio/sound.h"

class Voices {
public:
    // Leave the device alone from now on: a copy of the process has none of the threads that serve it.
    static inline bool areOff = false;

    // Open a device by its name, or the usual one. That can take a while. Without a device all stays silent.
    explicit Voices(const char* deviceName = nullptr);
    ~Voices();
    Voices(const Voices&) = delete;
    Voices& operator=(const Voices&) = delete;

    // It starts after so many seconds, up to one. When all voices are busy, the one that began first gives
    // way.
    void play(const Clip& clip, float volume, float pitch, float wait = 0);
    void setVolume(float volume);
    // The clips that sound now, the oldest first.
    std::vector<const Clip*> playing() const;

private:
    struct Voice {
        ALuint source;
        const Clip* clip;
    };

    ALCdevice* device;
    ALCcontext* context = nullptr;
    std::vector<Voice> voices;  // the one that began first comes first
    std::map<const Clip*, ALuint> buffers;
    ALuint silence = 0;  // plays before a clip that has to wait
};
