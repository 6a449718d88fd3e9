// A block with two holes, two pins that fit both, and a screw.
#include "core/mechanisms/takedown/rail_part.h"

#include <gtest/gtest.h>

#include "catalogue/user_fixture.h"
#include "core/game/game_controller.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "testing/scene_text.h"

class PinnedGame : public GameController {
public:
    FIELD(RootDetail*, frame);
    FIELD(WorkingPin*, pin);
    FIELD(WorkingPin*, twin);
    FIELD(WorkingPin*, screw);
};
COMPONENT(PinnedGame);

namespace {

constexpr const char* kBlock = R"(
use: [bench, display]
scale: 100
axes: {x: forward, z: up}
parts:
  frame:
    class: RootDetail
    on: weapon
    fromAngle: [0, 0, 0]
    toAngle: [0, 0, 180]
    shape: {material: steel, box: [-90..90, -20..20, 10]}
  pin:
    class: WorkingPin
    at: [-40, 0, 10]
    mass: 0.2
    points:
      left: [0, 0]
      leftOut: {at: [0, 40], zone: 30}
      right: [80, 0]
      rightOut: {at: [80, 40], zone: 30}
    AttachedBounds: [left > leftOut, right > rightOut]
    soundIn: pinIn
    soundOut: pinOut
    others: twin
    speed: 0.4
    shape: {material: steel, box: [-46..-34, -6..20, 20]}
  twin:
    class: WorkingPin
    at: [40, 0, 10]
    mass: 0.2
    points:
      left: [-80, 0]
      leftOut: {at: [-80, 40], zone: 30}
      right: [0, 0]
      rightOut: {at: [0, 40], zone: 30}
    AttachedBounds: [left > leftOut, right > rightOut]
    soundIn: pinIn
    soundOut: pinOut
    others: pin
    speed: 0.4
    hole: 1
    shape: {material: steel, box: [34..46, -6..20, 20]}
  screw:
    class: WorkingPin
    at: [0, 0, 10]
    mass: 0.2
    points: {seat: [0, 0], out: {at: [0, 40], zone: 30}}
    AttachedBounds: seat > out
    soundIn: pinIn
    soundOut: pinOut
    speed: 0.4
    screwedAngle: [0, 300, 0]
    shape: {material: steel, box: [-6..6, -6..20, 20]}
objects:
  GameController: {class: [PinnedGame, AudioSource], soundError: error, soundWin: win}
)";

class WorkingPins : public UserTest {
protected:
    WorkingPins() : text(kBlock) {
        EXPECT_TRUE(text.report.isClean()) << text.report.toText();
        input() = Input();
        step();
    }
    ~WorkingPins() override { input() = Input(); }

    void step(int count = 1) {
        for (int i = 0; i < count; ++i) {
            text.scene->step();
            input().endFrame();
        }
    }
    void point(Vec3 place) { input().mousePosition = Vec2(text.scene->findOne<Camera>()->toScreen(place)); }
    void press(const WorkingPin* pin) {
        point(pin->object->position() + Vec3(0, 0.1f, 0));
        input().left = {true, true, false};
        step();
        ASSERT_TRUE(pin->touchedDown);
    }
    void release() {
        input().left = {false, false, true};
        step();
    }
    void carryTo(Vec3 place) {
        const Vec2 from = input().mousePosition;
        point(place);
        const Vec2 to = input().mousePosition;
        for (int i = 1; i <= 20; ++i) {
            input().mousePosition = glm::mix(from, to, static_cast<float>(i) / 20);
            step();
        }
    }
    const Object* outside(int hole) const {
        return game->pin->AttachedBounds[static_cast<size_t>(hole)]->child(0);
    }

    SceneText text;
    PinnedGame* game = text.scene->findOne<PinnedGame>();
};

}  // namespace

TEST_F(WorkingPins, TakeAnyHoleThatNoOtherOneSitsIn) {
    EXPECT_EQ(game->twin->AttachedPhase, 1);
    press(game->pin);
    step(10);
    release();
    EXPECT_EQ(game->pin->AttachedPhase, 0);
    step(30);
    EXPECT_TRUE(game->pin->standsAt(game->pin->AttachedBounds[0])) << "let go too early it goes back in";

    press(game->pin);
    step(60);
    EXPECT_EQ(game->pin->AttachedPhase, DetailDetachable::loose);
    carryTo(outside(0)->position() + Vec3(0, 0, 0.5f));
    carryTo(outside(0)->position());
    EXPECT_EQ(game->pin->AttachedPhase, DetailDetachable::loose)
        << "the hand that drew it out crosses its hole";
    carryTo(outside(1)->position());
    EXPECT_EQ(game->pin->AttachedPhase, DetailDetachable::loose) << "the twin sits there";
    game->twin->onAllDetach();
    step();
    EXPECT_EQ(game->pin->AttachedPhase, 1);
    EXPECT_FALSE(game->pin->touchedDown);
    step(60);
    EXPECT_TRUE(game->pin->standsAt(game->pin->AttachedBounds[1]));
}

TEST_F(WorkingPins, LetGoOverTheirHoleTheyCanBePickedUpAgain) {
    press(game->pin);
    step(60);
    release();
    step(30);
    press(game->pin);
    step(10);
    EXPECT_EQ(game->pin->AttachedPhase, DetailDetachable::loose);
    release();
    EXPECT_EQ(game->pin->AttachedPhase, DetailDetachable::loose);
    press(game->pin);
    carryTo(outside(0)->position() + Vec3(0, 0, 0.5f));
    carryTo(outside(0)->position());
    EXPECT_EQ(game->pin->AttachedPhase, 0) << "once it has been away it goes on";
}

TEST_F(WorkingPins, LetGoOverATakenHoleTheyDontJumpToAnotherOne) {
    const Vec3 aside(0, 0, 0.5f);
    press(game->pin);
    step(60);
    carryTo(outside(0)->position() + aside);
    release();
    step(60);
    press(game->twin);
    step(60);
    carryTo(outside(1)->position() + aside);
    carryTo(outside(0)->position());
    step(60);
    ASSERT_EQ(game->twin->AttachedPhase, 0);
    press(game->pin);
    carryTo(outside(0)->position());
    release();
    EXPECT_EQ(game->pin->AttachedPhase, DetailDetachable::loose);
}

TEST_F(WorkingPins, ScrewsTurnOnTheirWay) {
    press(game->screw);
    step(12);
    const float out = game->screw->getInCurrentBoundsPercentPosition();
    EXPECT_GT(out, 0.2f);
    EXPECT_LT(out, 0.8f);
    EXPECT_NEAR(game->screw->object->localEuler().y, out * 300, 0.1f);
}
