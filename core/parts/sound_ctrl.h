// A part's player of short sounds. Beside plain playing it keeps a latch for each clip, so that a click at
// the end of a part's travel sounds once for each arrival.
#pragma once

#include <map>

#include "engine/scene/audio_source.h"

// A missing clip is never played and never allowed to.
class SoundCtrl {
public:
    explicit SoundCtrl(AudioSource* source) : audioSource(source) {}

    // Play whatever the latch says.
    void PlaySound(const Clip* audioClip, float volume = 1);
    // Play if the latch is set, and clear it.
    void tryPlaySound(const Clip* audioClip, float volume = 1);
    // Set the latch again once the part has moved away.
    void setCanPlay(const Clip* audioClip, bool canPlay);
    bool isAllowedToPlay(const Clip* audioClip) const;

private:
    // A clip enters the map, free to play, when it is first named.
    std::map<const Clip*, bool> isAbleToPlay;
    AudioSource* audioSource;
};
