// The smallest of weapons, with a whole game: a block with a cap that slides off, and a lever that has to be
// turned first.
#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "catalogue/user_fixture.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/detail_detachable.h"
#include "core/parts/detail_fixed.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "testing/scene_text.h"

// A lever with two legs over the same arc, so a fraction means the same angle on both. In kBlock
// the arc runs from 10 to 60 degrees.
class TestLever : public DetailFixed {
public:
    // The values are the numbers of the legs: the clip "lever to 0" means shut.
    enum State { shut, open };

protected:
    void afterOnAllAttach() override { beginOn(shut); }
    // Beginning open leaves "lever shut", the last attaching step, still to be done.
    void afterOnAllDetach() override { beginOn(open, 1); }
    void describe(Legs& legs) override {
        legs.leg(shut).turning(fromAngle, toAngle).pose(fromAngle).spring(Spring::turnTo(fromAngle, 90));
        legs.leg(open).named("open").turning(fromAngle, toAngle).pose(toAngle);
        // With kBlock's angles it opens beyond 55 degrees and shuts below 15. Between the two it
        // stays on the leg it is on, so it can't flit to and fro at one angle.
        legs.go(shut, open).beyond(0.9f).posed().letGo();
        legs.go(open, shut).below(0.1f).posed().letGo();
    }
};
COMPONENT(TestLever);

// A cap with two legs along the same way and a third for lying loose. The first is where it sits,
// the second where it slides once the lever lets it go.
class TestCap : public DetailDetachable {
public:
    FIELD(Object*, AttachedBounds);
    // TestGame::describe() sets this to the lever being open.
    RULE(Condition, isFree, toBeSaid);
    RULE(Condition, isPainted);  // nothing asks it
    std::vector<int> phasesSeen;

protected:
    void describe(Legs& legs) override {
        legs.leg(0).along(AttachedBounds).pose(fromAngle);
        legs.leg(1).along(AttachedBounds).pose(fromAngle).spring(Spring::toEnd(2));
        legs.leg(loose).loose(DetachedBounds).pose(toAngle);
        // In kBlock the way is 60 long, so the cap enters leg 1 at 18 and falls back to leg 0 only
        // below 12. The gap keeps it from going back at once.
        legs.go(0, 1).held().push(X).when(later(isFree)).placed(0.3f);
        legs.go(1, 0).below(0.2f).placed(0).letGo();
        legs.go(1, loose).atEnd();
        // Placed just short of the end, at 57 of 60, since at the very end the crossing to loose
        // would apply again.
        legs.go(loose, 1).overZone().placed(0.95f);
    }
    void onAttachPhase(int nextPhase) override {
        // Noted before the base method runs, so the list holds the phase at the time of the call,
        // not the next one.
        phasesSeen.push_back(AttachedPhase);
        DetailDetachable::onAttachPhase(nextPhase);
    }
};
COMPONENT(TestCap);

// Ties the two parts together: the lever frees the cap, and the steps of taking apart and putting
// together mirror each other.
class TestGame : public GameController {
public:
    FIELD(RootDetail*, frame);
    FIELD(TestLever*, lever);
    FIELD(TestCap*, cap);

protected:
    void describe() override {
        cap->isFree = is(lever, TestLever::open);
        comesApart({cap});
        assembled.push_back(is(lever, TestLever::shut));
        stripped.push_back(is(lever, TestLever::open));
        // The clip names here and below have to be those listed in kTutorial.
        detachingSteps.step("lever opened").clip("open").by(is(lever, TestLever::open));
        detachingSteps.step("cap off").clip("off").by(off(cap));
        attachingSteps.step("cap on").clip("on").by(in(cap));
        attachingSteps.step("lever shut").clip("shut").by(is(lever, TestLever::shut));
    }
};
COMPONENT(TestGame);

// withLooks() searches this text for "soundError" and "objects:", so both have to stay, and
// neither may turn up earlier in it.
inline constexpr const char* kBlock = R"(
use: [bench, display]
scale: 100
axes: {x: forward, z: up}
parts:
  frame:
    class: RootDetail
    on: weapon
    fromAngle: [0, 0, 0]
    toAngle: [0, 0, 180]
    shape: {material: steel, box: [-20..20, -20..20, 20]}
  lever:
    class: TestLever
    at: [-40, 0]
    fromAngle: [0, 10, 0]
    toAngle: [0, 60, 0]
    shape: {material: steel, box: [-90..-40, -5..5, 20]}
  cap:
    class: TestCap
    at: [30, 0]
    mass: 0.2
    stripped: {table: [100, -60]}
    points: {on: [0, 0], off: {at: [60, 0], zone: 40}}
    AttachedBounds: on > off
    shape: {material: steel, box: [20..50, -15..15, 20]}
objects:
  GameController: {class: [TestGame, AudioSource], soundError: error, soundWin: win}
)";

inline constexpr const char* kTutorial = R"(  tutorial:
    class: TutorialAnimationController
    ghostMaterial: ghostMaterial
    clips: ["open: lever to open", "shut: lever to 0", "off: cap to detached", "on: cap to 0"]
)";

inline constexpr const char* kHalo = R"(  halo:
    class: Halo
    children: {haloRing: {shape: {material: ghostMaterial, turned: O0 90 10, along: y}}}
)";

// The block with more parts and looks.
inline std::string withLooks(const std::string& parts, const std::string& looks) {
    // kBlock ends within its objects, so the looks become one more of them; the lines given have
    // to be indented by four to belong to it.
    std::string block = kBlock + ("  looks:\n    class: PartLooks\n" + looks);
    // Done before the parts go in: they stand further up, and a "soundError" among them would be
    // found first.
    block.insert(block.find("soundError"),
                 "solidMaterial: asDrawn, transparentMaterial: xrayBlackMaterial, "
                 "transparentMaterial2: xrayGreenMaterial, ");
    return block.insert(block.find("objects:"), parts);
}

class GameTest : public UserTest {
protected:
    // Sets the mode before the scene is loaded, and clears the input so that nothing left from
    // before reaches the first step. That step is already run here, so a test starts with a game
    // that has gone one step.
    void begin(GameStartMode mode, const std::string& sceneText = kBlock) {
        MainMenuState::gameStartMode = mode;
        text = std::make_unique<SceneText>(sceneText);
        ASSERT_TRUE(text->report.isClean()) << text->report.toText();
        game = text->scene->findOne<TestGame>();
        eye = text->scene->findOne<Camera>();
        input() = Input();
        step();
    }
    // The input and the preference outlive the scene, so they are set back here, or the next test
    // would begin with them.
    void TearDown() override {
        text = nullptr;
        input() = Input();
        PrefsController::penaltyIsGameOver = false;
        UserTest::TearDown();
    }
    // The input's frame ends with each step. press() and release() count on it: each sets the
    // button and runs one step.
    void step(int count = 1) {
        for (int i = 0; i < count; ++i) {
            text->scene->step();
            input().endFrame();
        }
    }
    // Needs begin() to have found the camera, through which the place in the world is turned into
    // one on the screen.
    void point(Vec3 place) { input().mousePosition = Vec2(eye->toScreen(place)); }
    void press(Vec3 place) {
        point(place);
        input().left = {true, true, false};
        step();
    }
    void release() {
        input().left = {false, false, true};
        step();
    }

    std::unique_ptr<SceneText> text;
    TestGame* game = nullptr;
    const Camera* eye = nullptr;
};
