// A place that sounds come from: the part's own clip, and any other clip played once.
#pragma once

#include "engine/audio/sound.h"
#include "engine/scene/component.h"

class AudioSource : public Component {
public:
    FIELD(const Clip*, clip, nullptr);
    FIELD(float, pitch, 1, kAbove0);

    // Start a clip over what already plays, at the pitch set now. Null plays nothing.
    void playOneShot(const Clip* which, float volume = 1);
    void play() { playOneShot(clip); }
};
