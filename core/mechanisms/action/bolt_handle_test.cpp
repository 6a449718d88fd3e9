// A bolt on a block, with a handle on top of it.
#include "core/mechanisms/action/bolt_handle.h"

#include <gtest/gtest.h>

#include "catalogue/user_fixture.h"
#include "core/game/game_controller.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "testing/scene_text.h"

class HandledGame : public GameController {
public:
    FIELD(RootDetail*, frame);
    FIELD(Slide*, bolt);
    FIELD(BoltHandle*, handle);

    bool isOpen = true;

protected:
    void describe() override {
        bolt->sprungWhen = Condition([this] { return !isOpen; });
        handle->canPass = Condition([this] { return isOpen; });
    }
};
COMPONENT(HandledGame);

namespace {

constexpr const char* kBlock = R"(
use: [bench, display]
scale: 100
axes: {x: forward, z: up}
parts:
  frame:
    class: RootDetail
    on: weapon
    toAngle: [0, 0, 180]
    shape: {material: steel, box: [-90..90, -20..0, 20]}
  bolt:
    class: Slide
    at: [40, 10]
    points: {front: [0, 0], rear: [-80, 0]}
    AttachedBounds: front > rear
    recoilSpeed: 1
    springSpeed: 2
    fireShakerObj: weapon
    soundForward: slideBack
    soundBack: slideBack
    shape: {material: steel, box: [30..50, 0..20, 20]}
  handle:
    class: BoltHandle
    on: bolt
    at: [40, 20]
    mass: 0.2
    points: {seat: [0, 0], out: {at: [0, 40], zone: 40}}
    AttachedBounds: seat > out
    GapPoint: {at: [-20, 10], on: frame}
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: [34..46, 20..50, 20]}
objects:
  GameController: {class: [HandledGame, AudioSource], soundError: error, soundWin: win}
)";

class HandledBolt : public UserTest {
protected:
    static constexpr float kGap = 0.75f;

    HandledBolt() : text(kBlock) {
        EXPECT_TRUE(text.report.isClean()) << text.report.toText();
        input() = Input();
        step();
    }
    ~HandledBolt() override { input() = Input(); }

    void step(int count = 1) {
        for (int i = 0; i < count; ++i) {
            text.scene->step();
            input().endFrame();
        }
    }
    void point(Vec3 place) {
        finger = place;
        input().mousePosition = Vec2(text.scene->findOne<Camera>()->toScreen(place));
    }
    void press() {
        point(game->handle->object->position() + Vec3(0, 0.1f, 0.1f));
        input().left = {true, true, false};
        step();
    }
    void drag(Vec3 way) {
        const Vec3 from = finger;
        for (int i = 1; i <= 30; ++i) {
            point(from + way * (static_cast<float>(i) / 30));
            step();
        }
    }
    void release() {
        input().left = {false, false, true};
        step(60);
    }

    SceneText text;
    HandledGame* game = text.scene->findOne<HandledGame>();
    Vec3 finger{0};
};

}  // namespace

TEST_F(HandledBolt, OnlyAnOpenWeaponGivesItsHandleAway) {
    for (const bool isOpen : {false, true}) {
        SCOPED_TRACE(isOpen ? "open" : "closed");
        game->isOpen = isOpen;
        press();
        drag({0, 0, 0.4f});
        EXPECT_EQ(game->handle->AttachedPhase, BoltHandle::seated) << "with the bolt closed";
        drag({-0.65f, 0, -0.4f});
        EXPECT_NEAR(game->bolt->getOpenPercent(), 0.8f, 0.1f) << "the handle draws the bolt";
        drag({0, 0, 0.5f});
        EXPECT_EQ(game->handle->AttachedPhase == DetailDetachable::loose, isOpen);
        release();
    }
    EXPECT_NEAR(game->bolt->getOpenPercent(), kGap, 0.001f) << "it came into line";
}

TEST_F(HandledBolt, LetGoHalfWayTheHandleSlidesHome) {
    game->bolt->setInCurrentBoundsPercentPosition(kGap);
    press();
    drag({0, 0, 0.2f});
    EXPECT_EQ(game->handle->AttachedPhase, BoltHandle::drawn);
    release();
    EXPECT_EQ(game->handle->AttachedPhase, BoltHandle::seated);
    EXPECT_TRUE(game->handle->standsAt(game->handle->AttachedBounds));
}

TEST_F(HandledBolt, GoesInOnlyWhereItCameOut) {
    game->bolt->setInCurrentBoundsPercentPosition(kGap);
    press();
    drag({0, 0, 0.8f});
    ASSERT_EQ(game->handle->AttachedPhase, DetailDetachable::loose);
    game->bolt->setInCurrentBoundsPercentPosition(0);
    drag({0.6f, 0, 0});
    drag({0, 0, -0.7f});
    EXPECT_EQ(game->handle->AttachedPhase, DetailDetachable::loose) << "the bolt is closed";
    drag({0, 0, 0.7f});
    game->bolt->setInCurrentBoundsPercentPosition(kGap - 0.1f);
    drag({-0.6f, 0, 0});
    drag({0, 0, -0.7f});
    release();
    EXPECT_EQ(game->handle->AttachedPhase, BoltHandle::seated);
}
