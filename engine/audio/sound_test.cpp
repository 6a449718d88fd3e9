#include "engine/audio/sound.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <thread>

#include "engine/audio/measure.h"
#include "engine/audio/recipes.h"
#include "engine/audio/voices.h"
#include "engine/base/files.h"

using testing::Each;
using testing::ElementsAre;

namespace {

// The device that plays in time but is not heard. It must be chosen before the first device opens.
const int deafDevice = setenv("ALSOFT_DRIVERS", "null", 1);

int loudest(const std::vector<int16_t>& samples, double from, double to) {
    int peak = 0;
    for (size_t i = samples.size() * from; i < samples.size() * to; ++i)
        peak = std::max(peak, std::abs(samples[i]));
    return peak;
}

Clip silence(double seconds) {
    return {"silence", std::vector<int16_t>(kSampleRate * seconds)};
}

// Those of the program.
std::map<std::string, Recipe, std::less<>> allRecipes() {
    Report report;
    const auto recipes = readRecipes(readFile(programFile("data/sounds.yaml")).value(), report);
    EXPECT_EQ(report.toText(), "");
    EXPECT_FALSE(recipes.empty());
    return recipes;
}

bool isTouch(const std::variant<Strike, Scrape, Noise, Wobble, Blast>& layer) {
    return std::holds_alternative<Strike>(layer) || std::holds_alternative<Scrape>(layer);
}

}  // namespace

TEST(Sounds, AllComeOutOfTheirRecipesWhole) {
    for (const auto& [name, recipe] : allRecipes()) {
        SCOPED_TRACE(name);
        EXPECT_LE(recipe.peak, 1) << "clips";
        const std::vector<int16_t> samples = render(name, recipe);
        const int peak = loudest(samples, 0, 1);
        EXPECT_GT(peak, 1000) << "can't be heard";
        EXPECT_EQ(samples.front(), 0);
        EXPECT_EQ(samples.back(), 0);
        EXPECT_LT(loudest(samples, 0.8, 1), peak / 50) << "breaks off: its length is too short";
    }
}

TEST(Sounds, AreFoundByNameAndShared) {
    const Clip* clip = findClip("slideRelease");
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip->name, "slideRelease");
    EXPECT_EQ(findClip("slideRelease"), clip);
    EXPECT_EQ(findClip("slideReleas"), nullptr);
}

// Things of the same steel would all sound alike.
TEST(Sounds, WhateverTouchesHasAToneOfItsOwn) {
    constexpr float kAlike = 1.01f;
    std::vector<std::pair<float, std::string>> tones;
    for (const auto& [name, recipe] : allRecipes()) {
        if (std::ranges::any_of(recipe.layers, isTouch))
            tones.emplace_back(measure(render(name, recipe)).tone, name);
    }
    std::ranges::sort(tones);
    for (size_t i = 1; i < tones.size(); ++i) {
        EXPECT_GT(tones[i].first, kAlike * tones[i - 1].first)
            << tones[i - 1].second << " and " << tones[i].second << " ring at " << tones[i].first << " Hz";
    }
}

// In a burst each shot has to stand out from the end of the one before.
TEST(Sounds, ShotsBeginAtOnceAndDieAwayAndSilencedOnesAreSoft) {
    const auto recipes = allRecipes();
    const float silenced = measure(render("shotSilenced", recipes.at("shotSilenced"))).loudness;
    for (const auto& [name, recipe] : recipes) {
        if (!name.starts_with("shot") || name == "shotSilenced") continue;
        SCOPED_TRACE(name);
        const Measures shot = measure(render(name, recipe));
        EXPECT_LT(shot.attack, 1);
        EXPECT_GT(shot.decay, 11);
        EXPECT_GT(shot.loudness, silenced + 12);
    }
}

TEST(Sounds, NoTakeComesTwiceRunningWhateverSoundsBetween) {
    const Clip one{"one", {}, {{"one", {}}, {"one", {}}}};
    const Clip other{"other", {}, {{"other", {}}, {"other", {}}}};
    const Clip* before = nullptr;
    for (int i = 0; i < 100; ++i) {
        const Clip* take = &nextTake(one);
        EXPECT_NE(take, before);
        before = take;
        nextTake(other);
    }
}

// A burst sounds like a machine when every shot is the same recording.
TEST(Sounds, ShotsHaveSeveralTakes) {
    const Clip* shot = findClip("shotRifle");
    ASSERT_TRUE(shot);
    ASSERT_GE(shot->otherTakes.size(), 2);
    for (const Clip& take : shot->otherTakes) {
        EXPECT_EQ(take.samples.size(), shot->samples.size());
        EXPECT_NE(take.samples, shot->samples);
    }
    EXPECT_NE(shot->otherTakes[0].samples, shot->otherTakes[1].samples);
}

TEST(Sounds, VolumeSetBeforeTheDeviceAnswersHolds) {
    setListenerVolume(0.25f);
    const Clip clip = silence(0.001);
    float heard = 1;
    for (int tries = 0; tries < 500 && heard == 1; ++tries) {
        playClip(clip, 1, 1);
        if (alcGetCurrentContext()) alGetListenerf(AL_GAIN, &heard);
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_EQ(heard, 0.25f);
}

TEST(Sounds, MistakesInRecipesAreToldWithTheirLines) {
    const std::string start = "bodies:\n  bar: {modes: [500]}\nsounds:\n  good: {layers: []}\n  bad:\n    ";
    const std::pair<const char*, const char*> cases[] = {
        {"layers: []\n    lenght: 20", "recipes:7: 'lenght' means nothing here\n"},
        {"layers: []\n    length: long", "recipes:7: 'length' must be a number, 0 or more\n"},
        {"layers: []\n    length: -5", "recipes:7: 'length' must be a number, 0 or more\n"},
        {"layers:\n    - strike: {bodies: [bra]}", "recipes:7: no body is called 'bra'\n"},
        {"layers:\n    - strike: {at: 1}", "recipes:7: 'bodies' must list what touches\n"},
        {"layers:\n      strike: {at: 1}", "recipes:6: 'layers' must be a list\n"},
        {"layers:\n    - bang: {at: 1}", "recipes:7: no layer is called 'bang'\n"},
    };
    for (const auto& [text, mistake] : cases) {
        Report report;
        report.file = "recipes";
        const auto recipes = readRecipes(start + text, report);
        EXPECT_EQ(report.toText(), mistake);
        EXPECT_TRUE(recipes.contains("good"));
        EXPECT_FALSE(recipes.contains("bad"));
    }

    Report report;
    report.file = "recipes";
    EXPECT_TRUE(readRecipes("sounds:\n  click: {length: 20\n", report).empty());
    EXPECT_THAT(report.toText(), testing::StartsWith("recipes:3: "));
}

TEST(Voices, ClipsPlayOverOneAnotherUntilTheOldestGivesWay) {
    Voices voices;
    const Clip first = silence(60), second = silence(60);
    voices.play(first, 1, 1);
    voices.play(second, 1, 1);
    voices.play(second, 0.5f, 0.75f);
    EXPECT_THAT(voices.playing(), ElementsAre(&first, &second, &second));

    for (int i = 0; i < 100; ++i)
        voices.play(second, 1, 1);
    EXPECT_GT(voices.playing().size(), 30);
    EXPECT_THAT(voices.playing(), Each(&second));
}

TEST(Voices, AClipWaitsUntilItIsDue) {
    Voices voices;
    const Clip now = silence(0.001), later = silence(0.001);
    voices.play(later, 1, 1, 1);
    voices.play(now, 1, 1);
    const auto isOver = [&] { return !testing::Value(voices.playing(), testing::Contains(&now)); };
    while (!isOver())
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_THAT(voices.playing(), ElementsAre(&later));
}

TEST(Voices, StaySilentWithoutADevice) {
    Voices voices("no such device");
    voices.setVolume(0.5f);
    voices.play(silence(1), 1, 1);
    EXPECT_TRUE(voices.playing().empty());
}
