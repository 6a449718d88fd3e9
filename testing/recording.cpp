/*
 * Adds up the clips a scene plays into one track, from which peak() reads the loudest sample. The
 * constructor hooks onClipPlayed, which holds this object and the scene by reference: the scene
 * must outlive the recording, and the destructor unhooks it.
 */
#include "testing/recording.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/sound.h"
#include "engine/audio/synth.h"
#include "engine/scene/scene.h"

Recording::Recording(const Scene& scene) {
    onClipPlayed = [this, &scene, began = scene.time()](const Clip& clip, float volume, float pitch) {
        const std::vector<int16_t>& samples = clip.samples;
        const auto start = static_cast<size_t>((scene.time() - began) * kSampleRate);
        // At pitch 2 a clip of 1000 samples fills 500 places.
        const auto length = static_cast<size_t>(static_cast<float>(samples.size()) / pitch);
        track.resize(std::max(track.size(), start + length));
        for (size_t i = 0; i < length; ++i) {
            // Rounding must not lead past the last sample.
            const size_t heard =
                std::min(samples.size() - 1, static_cast<size_t>(static_cast<float>(i) * pitch));
            track[start + i] += volume * static_cast<float>(samples[heard]) / INT16_MAX;
        }
    };
}

Recording::~Recording() {
    onClipPlayed = nullptr;
}

float Recording::peak() const {
    float highest = 0;
    for (const float sample : track)
        highest = std::max(highest, std::abs(sample));
    return highest;
}
