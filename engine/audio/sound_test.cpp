/*
 * Tests sounds from the text of their recipes to the mixed output. The Sounds cases render the
 * program's own recipes and judge the samples, give readRecipes faulty text, or go through
 * findClip and playClip. The Voices cases about timing use OpenAL's loopback device, which mixes
 * only on request, so time is counted in samples and nothing depends on how fast the test runs. In
 * those with many shots the game's clock goes in steps of 1/60 s.
 */
#include "engine/audio/sound.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cmath>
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

// `from` and `to` are shares of the length, 0 to 1, not times.
int loudest(const std::vector<int16_t>& samples, double from, double to) {
    int peak = 0;
    for (size_t i = samples.size() * from; i < samples.size() * to; ++i)
        peak = std::max(peak, std::abs(samples[i]));
    return peak;
}

const ALCint kStereo[] = {ALC_FORMAT_CHANNELS_SOFT,
                          ALC_STEREO_SOFT,
                          ALC_FORMAT_TYPE_SOFT,
                          ALC_SHORT_SOFT,
                          ALC_FREQUENCY,
                          kSampleRate,
                          0};

// Voices whose device mixes when it is told to, and keeps what it mixes.
class Mixed {
public:
    Voices voices{alcLoopbackOpenDeviceSOFT(nullptr), kStereo};

    // As a device does, some time ahead and a portion at a time.
    void goOnTo(double seconds) {
        // Only whole portions are mixed, so the track may end up to 1023 samples after the time
        // asked for.
        constexpr int kPortion = 1024;
        while (static_cast<double>(track.size()) < seconds * kSampleRate) {
            std::vector<int16_t> both(2 * kPortion);
            // This mixes the device of whichever context is current, which has to be the one that
            // `voices` made.
            alcRenderSamplesSOFT(alcGetContextsDevice(alcGetCurrentContext()), both.data(), kPortion);
            for (int i = 0; i < kPortion; ++i)
                track.push_back(both[2 * i]);
        }
    }
    // When a sound begins after silence.
    std::vector<double> begins() const {
        // 10 ms in samples. A shorter pause belongs to the same sound.
        constexpr int kSilence = kSampleRate / 100;
        std::vector<double> found;
        // Starts as if silence had gone before, so that a sound at the very first sample is found
        // too.
        int quiet = kSilence;
        for (size_t i = 0; i < track.size(); ++i) {
            const bool isHeard = std::abs(track[i]) > 100;
            if (isHeard && quiet >= kSilence) found.push_back(static_cast<double>(i) / kSampleRate);
            quiet = isHeard ? 0 : quiet + 1;
        }
        return found;
    }
    int loudest(double from, double to) const {
        const auto at = [](double seconds) { return std::lround(seconds * kSampleRate); };
        // The `::` is needed, because this method hides the free function of the same name.
        return ::loudest({track.begin() + at(from), track.begin() + at(to)}, 0, 1);
    }

private:
    std::vector<int16_t> track;
};

// A square wave of 50 samples a period. Its height is constant, so a beginning that is swallowed
// or faded shows in the peak.
Clip tone(double seconds) {
    Clip clip{"tone", std::vector<int16_t>(kSampleRate * seconds)};
    for (size_t i = 0; i < clip.samples.size(); ++i)
        clip.samples[i] = i % 50 < 25 ? 10000 : -10000;
    return clip;
}
const Clip kTone = tone(0.2);
// Much shorter than the time between two shots in the tests below, 5/60 s or more, so that
// `begins` finds silence between them.
const Clip kShot = tone(0.03);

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
        // A sound that starts or ends away from 0 would add a click of its own.
        EXPECT_EQ(samples.front(), 0);
        EXPECT_EQ(samples.back(), 0);
        // The last fifth has to stay below 2% of the peak.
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
    // measure() tries tones in steps of 0.4%, so 1% means that two sounds lie at least three steps
    // apart.
    constexpr float kAlike = 1.01f;
    std::vector<std::pair<float, std::string>> tones;
    for (const auto& [name, recipe] : allRecipes()) {
        if (std::ranges::any_of(recipe.layers, isTouch))
            tones.emplace_back(measure(render(name, recipe)).tone, name);
    }
    // Once they are sorted by tone, comparing neighbours is enough.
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
        // 12 dB are about four times the amplitude.
        EXPECT_GT(shot.loudness, silenced + 12);
    }
}

TEST(Sounds, NoTakeComesTwiceRunningWhateverSoundsBetween) {
    const Clip one{"one", {}, {{"one", {}}, {"one", {}}}};
    const Clip other{"other", {}, {{"other", {}}, {"other", {}}}};
    const Clip* before = nullptr;
    for (int i = 0; i < 100; ++i) {
        // The takes have equal contents, so they are told apart by their addresses.
        const Clip* take = &nextTake(one);
        EXPECT_NE(take, before);
        before = take;
        // If nextTake remembered one number for all clips, this call would overwrite it, and `one`
        // could repeat a take.
        nextTake(other);
    }
}

// A burst sounds like a machine when every shot is the same recording.
TEST(Sounds, ShotsHaveSeveralTakes) {
    const Clip* shot = findClip("shotRifle");
    ASSERT_TRUE(shot);
    ASSERT_GE(shot->otherTakes.size(), 2);
    for (const Clip& take : shot->otherTakes) {
        // Takes differ in their samples but not in their length.
        EXPECT_EQ(take.samples.size(), shot->samples.size());
        EXPECT_NE(take.samples, shot->samples);
    }
    EXPECT_NE(shot->otherTakes[0].samples, shot->otherTakes[1].samples);
}

TEST(Sounds, VolumeSetBeforeTheDeviceAnswersHolds) {
    // This call already starts to open the device, if no earlier one has.
    setListenerVolume(0.25f);
    const Clip clip = silence(0.001);
    float heard = 1;
    // Waits up to 5 s, in 500 tries of 10 ms. playClip looks each time whether the device has
    // answered, and the volume is handed on when it has. `heard` begins at 1, the gain that OpenAL
    // starts with, so the loop runs until a different one is read.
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
        // The whole report is compared, so a mistake must not lead to further complaints.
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
    // A minute long, so that neither ends by itself during the test.
    const Clip first = silence(60), second = silence(60);
    voices.play(first, 1, 1);
    voices.play(second, 1, 1);
    voices.play(second, 0.5f, 0.75f);
    EXPECT_THAT(voices.playing(), ElementsAre(&first, &second, &second));

    // More than there are voices, so `first`, being the oldest, has to be gone afterwards.
    for (int i = 0; i < 100; ++i)
        voices.play(second, 1, 1);
    EXPECT_GT(voices.playing().size(), 30);
    EXPECT_THAT(voices.playing(), Each(&second));
}

TEST(Voices, AClickIsWholeAtOnceAndAfterAWait) {
    for (const double wait : {0.0, 0.005, 0.1}) {
        Mixed mixed;
        mixed.voices.happensAt(0);
        // The step to `wait` follows the one at 0 at once, as when several steps are done in one
        // picture. The tone must still sound that much later.
        mixed.voices.happensAt(wait);
        mixed.voices.play(kTone, 0.5f, 1);
        mixed.goOnTo(0.4);
        ASSERT_EQ(mixed.begins().size(), 1) << wait;
        const double begin = mixed.begins()[0];
        EXPECT_NEAR(begin, wait, 0.001);
        // The first 2 ms have to be as loud as the middle of the tone, or the click has lost its
        // beginning.
        EXPECT_NEAR(mixed.loudest(begin, begin + 0.002), mixed.loudest(begin + 0.05, begin + 0.1), 10)
            << wait;
    }
}

TEST(Voices, ABurstIsEvenHoweverUnevenlyItIsComputed) {
    constexpr int kStepsBetween = 5;
    Mixed mixed;
    double now = 0;
    int step = 0;
    for (int round = 0; round < 10; ++round) {
        // One round is 30 steps or half a second, so ten rounds make 300 steps and 60 shots.
        for (const int steps : {1, 1, 4, 2, 9, 1, 3, 6, 1, 2}) {  // in one picture
            now += steps / 60.0;
            // The device goes on to the end of the picture before the steps in it are told, so up
            // to 9 steps arrive late and all at once.
            mixed.goOnTo(now);
            for (int i = 0; i < steps; ++i, ++step) {
                mixed.voices.happensAt(step / 60.0);
                if (step % kStepsBetween == 0) mixed.voices.play(kShot, 1, 1);
            }
        }
    }
    mixed.goOnTo(now + 1);
    const std::vector<double> shots = mixed.begins();
    ASSERT_EQ(shots.size(), step / kStepsBetween);
    constexpr size_t kFirst = 6;  // until it is known how uneven it is
    for (size_t i = kFirst; i + 1 < shots.size(); ++i)
        EXPECT_NEAR(shots[i + 1] - shots[i], kStepsBetween / 60.0, 0.01) << i;
    // The last shot belongs to step 295, which is 5/60 s before `now`. Evenness must not be bought
    // with a long delay.
    EXPECT_LT(shots.back() - now, 0.2) << "it is late";
}

TEST(Voices, ASlowPictureIsForgottenAfterASecond) {
    constexpr int kStepsBetween = 15;
    // One picture of half a second, or two slow ones with a quick one between them.
    for (const std::vector<int>& slow : {std::vector{30}, std::vector{20, 1, 12}}) {
        Mixed mixed;
        int step = 0, slowUntil = 0;
        const auto draw = [&](int steps) {
            mixed.goOnTo((step + steps) / 60.0);
            for (int i = 0; i < steps; ++i, ++step) {
                mixed.voices.happensAt(step / 60.0);
                if (step % kStepsBetween == 0) mixed.voices.play(kShot, 1, 1);
            }
        };
        while (step < 200)
            draw(1);
        for (const int steps : slow)
            draw(steps);
        slowUntil = step;
        while (step < 400)
            draw(1);
        mixed.goOnTo(step / 60.0 + 1);
        const std::vector<double> shots = mixed.begins();
        // A shot falls on step 0 and on every 15th after it: 400 steps give 399 / 15 + 1 = 27.
        ASSERT_EQ(shots.size(), (step - 1) / kStepsBetween + 1);
        // The delay that is normal here, taken from the shot of step 60, a second after the start.
        // Later shots are measured against it.
        const double usual = shots[4] - 4 * kStepsBetween / 60.0;
        for (size_t i = 4; i < shots.size(); ++i) {
            const int told = static_cast<int>(i) * kStepsBetween;
            const double late = shots[i] - told / 60.0 - usual;
            // Before the slow pictures, and again from 60 steps after them, a shot may be 10 ms
            // later than usual. Between, up to 0.6 s are allowed.
            EXPECT_LT(late, told < 200 || told > slowUntil + 60 ? 0.01 : 0.6) << i;
            // Shots are 0.25 s apart by the clock. When the delay shrinks again they may move
            // closer, but not to less than 0.1 s.
            EXPECT_GT(shots[i] - shots[i - 1], 0.1) << "shots run into one another";
        }
    }
}

TEST(Voices, StaySilentWithoutADevice) {
    Voices voices(nullptr);
    voices.setVolume(0.5f);
    // The clip is a temporary and gone after this line, so nothing may hold on to it.
    voices.play(silence(1), 1, 1);
    EXPECT_TRUE(voices.playing().empty());
}
