/*
 * Derives level, attack, decay and ringing tone from 16-bit samples. The sound begins at the first
 * sample that reaches 5% of the peak, and attack and decay are counted from there. Loudness and
 * tone are taken from a copy with weakened lows, and the tone skips the first 10 ms, so that the
 * blow itself is not taken for what rings on.
 */
#include "engine/audio/measure.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numbers>
#include <span>

#include "engine/audio/synth.h"

namespace {

constexpr float kSilence = -120;  // dB

size_t samplesIn(float ms) {
    return static_cast<size_t>(ms * kSampleRate / 1000);
}

float toDecibels(double share) {
    // The floor keeps the level of silence finite, so that levels can be subtracted.
    return share > 0 ? std::max(kSilence, static_cast<float>(20 * std::log10(share))) : kSilence;
}

// The mean power between two times, as a level.
float level(std::span<const float> track, size_t from, float beginMs, float endMs) {
    const size_t begin = std::min(track.size(), from + samplesIn(beginMs));
    const size_t end = std::min(track.size(), from + samplesIn(endMs));
    double energy = 0;
    for (const float sample : track.subspan(begin, end - begin))
        energy += sample * sample;
    // A stretch beyond the end of the track is empty and gives kSilence, not a division by zero.
    return toDecibels(std::sqrt(energy / std::max<size_t>(1, end - begin)));
}

// Low tones are softer for the ear: by 3 dB at 500 Hz, by 14 at 100.
std::vector<float> asHeard(std::span<const float> track) {
    constexpr float kStep = 1 - 1 / (1 + 2 * std::numbers::pi_v<float> * 500 / kSampleRate);
    std::vector<float> heard;
    float below = 0;
    for (const float sample : track) {
        // `below` follows the signal as a low-pass with its corner at 500 Hz; what is left after
        // subtracting it is the sound without its lows.
        below += kStep * (sample - below);
        heard.push_back(sample - below);
    }
    return heard;
}

float loudestLevel(std::span<const float> track, float ms) {
    const size_t length = samplesIn(ms);
    double energy = 0, most = 0;
    for (size_t i = 0; i < track.size(); ++i) {
        energy += track[i] * track[i];
        // The window slides: one sample enters, and the one `length` before it leaves.
        if (i >= length) energy -= track[i - length] * track[i - length];
        most = std::max(most, energy);
    }
    // Divided by the whole window even if the track is shorter, so 25 ms of a steady sound come
    // out 3 dB below 50 ms of it.
    return toDecibels(std::sqrt(most / length));
}

float loudestTone(std::span<const float> track) {
    constexpr double kLowest = 50, kHighest = 14000, kRatio = 1.004;
    std::vector<float> faded;
    for (size_t i = 0; i < track.size(); ++i) {
        // Fades the track in and out (a Hann window), or its cut ends would spread power over
        // other frequencies.
        const float turn = 2 * std::numbers::pi_v<float> * i / track.size();
        faded.push_back(track[i] * (1 - std::cos(turn)));
    }
    double loudest = 0, tone = 0;
    // Goertzel's method: one resonator for each frequency tried. Steps of 0.4% make about 1400
    // passes over the track, and tones are told apart no more finely than that.
    for (double hz = kLowest; hz < kHighest; hz *= kRatio) {
        const double turn = 2 * std::cos(2 * std::numbers::pi * hz / kSampleRate);
        double now = 0, before = 0;
        for (const float sample : faded) {
            const double next = sample + turn * now - before;
            before = now;
            now = next;
        }
        const double power = now * now + before * before - turn * now * before;
        // Silence has no power above 0 and leaves the tone at 0.
        if (power > loudest) {
            loudest = power;
            tone = hz;
        }
    }
    return static_cast<float>(tone);
}

}  // namespace

Measures measure(const std::vector<int16_t>& samples) {
    constexpr float kBeginning = 0.05f, kNearly = 0.8f;  // of the peak
    constexpr float kBlow = 10, kRingsUntil = 100;       // ms
    std::vector<float> track(samples.begin(), samples.end());
    float peak = 0;
    for (float& sample : track)
        peak = std::max(peak, std::abs(sample /= INT16_MAX));
    // In a silent track the peak is 0 and the first sample passes both tests, so the attack is 0.
    const auto isLoud = [&](float share) { return [=](float s) { return std::abs(s) >= share * peak; }; };
    const size_t begin = std::find_if(track.begin(), track.end(), isLoud(kBeginning)) - track.begin();
    const size_t highest = std::find_if(track.begin(), track.end(), isLoud(kNearly)) - track.begin();

    const std::vector<float> heard = asHeard(track);
    const std::span<const float> after =
        std::span(heard).subspan(std::min(heard.size(), begin + samplesIn(kBlow)));
    return {.peak = toDecibels(peak),
            .loudness = loudestLevel(heard, 50),
            .attack = static_cast<float>(highest - begin) * 1000 / kSampleRate,
            .decay = level(track, begin, 0, 2) - level(track, begin, 35, 50),
            .tone = loudestTone(after.first(std::min(after.size(), samplesIn(kRingsUntil - kBlow))))};
}
