// Whatever a hand does to a weapon, the picture in which only changes are drawn is the same as one drawn
// whole.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "catalogue/game_start.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "engine/platform/window.h"
#include "engine/render/shown_picture.h"
#include "engine/scene/loader.h"
#include "engine/scene/scenes.h"
#include "engine/scene/view.h"
#include "testing/finger.h"
#include "testing/rounds.h"

namespace {

constexpr int kWidth = 480;
constexpr int kHeight = 270;
constexpr int kSamples = 4;  // else edges would be smooth here and jagged there

// What differs between two pictures, counted in patches of more than an edge's width.
struct Difference {
    int patches = 0;
    int pixels = 0;
    Image image;  // where: red
};

Difference compare(const Image& one, const Image& other) {
    constexpr int kSeen = 10;  // of 255
    Difference difference{.image = one};
    std::vector<uint8_t> differs(static_cast<size_t>(one.width) * one.height);
    for (size_t i = 0; i < differs.size(); ++i) {
        for (size_t colour = 4 * i; colour < 4 * i + 3; ++colour)
            differs[i] |= std::abs(one.pixels[colour] - other.pixels[colour]) > kSeen;
        if (!differs[i]) continue;
        ++difference.pixels;
        difference.image.pixels[4 * i] = 255;
    }
    for (int y = 0; y + 2 < one.height; ++y) {
        for (int x = 0; x + 2 < one.width; ++x) {
            int here = 0;
            for (int i = 0; i < 9; ++i)
                here += differs[static_cast<size_t>(y + i / 3) * one.width + x + i % 3];
            difference.patches += here > 6;
        }
    }
    return difference;
}

class PartlyDrawn : public testing::Test {
protected:
    void start(const std::string& weapon, GameStartMode mode) {
        MainMenuState::gameStartMode = mode;
        Report report;
        scene = loadScene(sceneFile(weapon + "_game"), report);
        ASSERT_TRUE(report.isClean()) << report.toText();
        game = scene->findOne<GameController>();
        finger = std::make_unique<Finger>(*scene);
        finger->afterEachStep = [this] { look(); };
    }
    void SetUp() override {
        partly.setSamples(kSamples);
        whole.setSamples(kSamples);
    }
    void look() {
        if (++steps % kStepsShown != 0) return;
        partly.update(frameNow(), kWidth, kHeight);
        if (steps % kStepsBetween == 0) compareNow("after " + std::to_string(steps) + " steps");
    }
    // What only trembles is drawn where it is shown: that may be another point of the shadow map.
    const Frame& frameNow() {
        shown.turnTo(view.look(*scene));
        return shown.frame();
    }
    void compareNow(const std::string& when) {
        const Frame& frame = frameNow();
        for (int i = 0; i < 2; ++i) {  // with what has come to light at first
            partly.update(frame, kWidth, kHeight);
            whole.draw(frame, kWidth, kHeight);
        }
        const Image right = whole.capture();
        // While it moves, shadows of hairs may be late.
        expectSame(right, when, kHairs);
        for (int i = 0; i < kStepsAtRest; ++i)
            partly.update(frame, kWidth, kHeight);
        expectSame(right, when + ", at rest", 0);
    }
    void expectSame(const Image& right, const std::string& when, int mostPatches) {
        partly.showAgain();
        partly.update(shown.frame(), kWidth, kHeight);
        const Difference difference = compare(partly.capture(), right);
        if (difference.patches <= mostPatches) return;
        const std::string file = testing::TempDir() + "partly_drawn.png";
        savePng(difference.image, file);
        ADD_FAILURE() << when << ", " << difference.pixels << " pixels differ, in red in " << file;
    }

    static constexpr int kStepsShown = 5;  // as on a slow computer: what is left behind stays there
    static constexpr int kStepsBetween = 80;
    static constexpr int kStepsAtRest = 10;
    static constexpr int kHairs = 50;
    Window window{{.title = "Test", .width = kWidth, .height = kHeight, .isUnseen = true}};
    Renderer partly;
    Renderer whole;
    SceneView view;
    ShownPicture shown;
    std::unique_ptr<Scene> scene;
    GameController* game = nullptr;
    std::unique_ptr<Finger> finger;
    int steps = 0;
};

}  // namespace

TEST_F(PartlyDrawn, WeaponsLookAsIfDrawnWhole) {
    const struct {
        const char* weapon;
        GameStartMode mode;
        size_t clips;  // so many of those that take it apart
    } cases[] = {
        {"pm", GameStartMode::firing, 0},
        {"pkm", GameStartMode::detaching, 3},
        {"m4a1", GameStartMode::tutorial_detach, 2},  // with ghosts
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.weapon);
        start(c.weapon, c.mode);
        finger->wait();
        const std::vector<TutorClip>& clips = game->tutor_animation->detachingClips();
        for (size_t i = 0; i < c.clips; ++i) {
            ASSERT_EQ(finger->play(clips[i]), "");
            game->ToggleTransparent();
            finger->wait(5);
            compareNow("clip " + std::to_string(i));
        }
        if (c.mode != GameStartMode::firing) continue;
        ASSERT_EQ(finger->play(game->tutor_animation->toFire), "");
        auto* trigger = scene->find("trigger")->get<DetailController>();
        finger->turn(*trigger, dynamic_cast<Trigger*>(trigger) ? 0 : 1);
        for (int i = 0; i < 300 && countShots(*scene) == 0; ++i)
            finger->wait();
        for (int i = 0; i < 12; i += 2) {
            compareNow(std::to_string(i) + " steps after a shot");
            finger->wait(2);
        }
        EXPECT_GT(countShots(*scene), 0);
    }
}
