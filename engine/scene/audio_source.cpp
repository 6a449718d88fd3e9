/*
 * Starts clips at the part's own pitch, each with its own volume.
 */
#include "engine/scene/audio_source.h"

COMPONENT(AudioSource);

void AudioSource::playOneShot(const Clip* which, float volume) {
    if (which) playClip(*which, volume, pitch);
}
