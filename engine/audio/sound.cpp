/*
 * Stands between the game and the sound device. A clip is rendered with all its takes when first
 * asked for and then kept, so callers may hold the pointer. The device opens on another thread;
 * until it is ready, clips and times are dropped, but the volume is remembered and set as soon as
 * the device is there.
 */
#include "engine/audio/sound.h"

#include <chrono>
#include <future>
#include <iostream>
#include <map>
#include <memory>
#include <random>

#include "engine/audio/recipes.h"
#include "engine/audio/voices.h"
#include "engine/base/files.h"

std::function<void(const Clip&, float, float)> onClipPlayed;

namespace {

constexpr float kOffPitch = 0.025f;  // nothing in the world sounds twice the same

float volumeOfAll = 1;

std::map<std::string, Recipe, std::less<>> loadRecipes() {
    Report report;
    report.file = programFile("data/sounds.yaml");
    std::map<std::string, Recipe, std::less<>> recipes;
    if (const auto text = readFile(report.file))
        recipes = readRecipes(*text, report);
    else
        report.add(0, "can't be read");
    std::cerr << report.toText();
    return recipes;
}

// Null until the sound device has answered: some take their time, and nobody should wait for them.
Voices* openVoices() {
    if (Voices::areOff) return nullptr;
    static std::future<std::unique_ptr<Voices>> opening =
        std::async(std::launch::async, [] { return std::make_unique<Voices>(); });
    static std::unique_ptr<Voices> voices;
    // Waiting for 0 seconds only asks. The future gives its result once, so `voices` is tested
    // first and the future is left alone from then on.
    if (!voices && opening.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
        voices = opening.get();
        voices->setVolume(volumeOfAll);
    }
    return voices.get();
}

std::minstd_rand dice;

}  // namespace

const Clip* findClip(std::string_view name) {
    static const auto recipes = loadRecipes();
    // Entries of a std::map stay where they are when others are added, which keeps the returned
    // pointers valid.
    static std::map<std::string, Clip, std::less<>> clips;  // rendered when first asked for
    if (const auto known = clips.find(name); known != clips.end()) return &known->second;
    const auto recipe = recipes.find(name);
    if (recipe == recipes.end()) return nullptr;
    const auto record = [&](int take) {
        return Clip{recipe->first, render(recipe->first, recipe->second, take), {}};
    };
    // Take 0 is the clip itself, so a recipe with 3 takes gets 2 others.
    Clip clip = record(0);
    for (int take = 1; take < recipe->second.takes; ++take)
        clip.otherTakes.push_back(record(take));
    return &clips.emplace(recipe->first, std::move(clip)).first->second;
}

const Clip& nextTake(const Clip& clip) {
    static std::map<const Clip*, size_t> lastTakes;
    const size_t others = clip.otherTakes.size();
    if (others == 0) return clip;
    size_t& last = lastTakes[&clip];
    // Steps on by 1 to `others` places among others + 1, which cannot end where it began. With 2
    // others and `last` at 1, the sum is 2 or 3, and modulo 3 that gives 2 or 0.
    last = (last + 1 + dice() % others) % (others + 1);
    return last == 0 ? clip : clip.otherTakes[last - 1];
}

void playClip(const Clip& clip, float volume, float pitch) {
    if (onClipPlayed) onClipPlayed(clip, volume, pitch);
    if (Voices* voices = openVoices()) {
        // Up to 2.5% higher or lower. `onClipPlayed` has been told the pitch that was asked for,
        // so tests see exact values.
        const float off = std::uniform_real_distribution<float>(-kOffPitch, kOffPitch)(dice);
        voices->play(nextTake(clip), volume, pitch * (1 + off));
    }
}

void soundsHappenAt(double time) {
    if (Voices* voices = openVoices()) voices->happensAt(time);
}

void setListenerVolume(float volume) {
    volumeOfAll = volume;
    if (Voices* voices = openVoices()) voices->setVolume(volume);
}

float listenerVolume() {
    return volumeOfAll;
}
