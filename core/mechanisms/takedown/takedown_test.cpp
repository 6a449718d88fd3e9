// Parts that hinge, or are screwed off.
#include <gmock/gmock.h>

#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/mechanisms/takedown/screwed_part.h"
#include "core/mechanisms/takedown/turned_part.h"
#include "core/mechanisms/takedown/winding_part.h"
#include "testing/block.h"

namespace {

class TakeDown : public BlockTest {};

}  // namespace

TEST_F(TakeDown, AHingedPartSwingsAboutAnyAxisToItsRest) {
    start(R"(
  crane:
    class: HingedReceiver
    at: [0, 10]
    mass: 0.3
    points: {hinge: [0, 0], off: {at: [60, 0], zone: 60}}
    AttachedBounds: hinge > off
    blockedAngle: [3, 0, 0]
    preOpenedAngle: [4, 0, 0]
    restAngle: [50, 0, 0]
    toAngle: [90, 0, 0]
    isOffAtStart: yes
    soundOpen: guardOpen
    soundClose: guardClose
    soundIn: slideConnect
    soundOut: slideDisconnect
    shape: {material: steel, box: [-20..20, 10..50, 10]}
)");
    const auto angle = [this] { return part<HingedReceiver>("crane").object->localEuler().x; };
    play("crane to open");
    finger->wait(60);
    EXPECT_NEAR(angle(), 50, 0.5f);
    play("crane to closed");
    EXPECT_NEAR(angle(), 0, 0.1f);
    play("crane to open; crane to open 8%");
    EXPECT_NEAR(angle(), 0, 0.1f) << "nearly shut, it goes the rest by itself";
    part<HingedReceiver>("crane").swingsOpen = never;
    play("crane to open");
    EXPECT_LT(angle(), 45) << "it stays where it is let go";
    play("crane to detached; crane to closed");
    game->StartGame(GameController::attaching);
    EXPECT_EQ(place("crane"), "detached");
}

namespace {

const std::string kNut = R"(
  nut:
    class: ScrewedPart
    at: [0, 10]
    mass: 0.1
    points: {seat: [0, 0], unscrewed: [8, 0], off: {at: [60, 0], zone: 60}}
    AttachedBounds: seat > unscrewed
    PreAttachedBounds: unscrewed > off
    speed: 0.2
    toAngle: [300, 0, 0]
    DetachedAngle: [0, 0, 0]
    soundIn1: pinIn
    soundIn2: screwTurn
    soundOut1: screwTurn
    soundOut2: pinOut
    shape: {material: steel, box: [-10..10, 0..20, 20]}
)";

}  // namespace

TEST_F(TakeDown, WhatIsScrewedOffNeedsNoBarrel) {
    start(kNut);
    play("nut to detached; nut to attached");
    EXPECT_TRUE(part<ScrewedPart>("nut").standsAt(part<ScrewedPart>("nut").AttachedBounds));
}

TEST_F(TakeDown, AScrewThatIsHeldUntilItIsOutComesOff) {
    start(kNut);
    ASSERT_TRUE(finger->grab(part<ScrewedPart>("nut")));
    finger->wait(4);
    finger->letGo();
    finger->wait(60);
    EXPECT_EQ(place("nut"), "attached") << "it has turned but a little";
    ASSERT_TRUE(finger->grab(part<ScrewedPart>("nut")));
    finger->wait(120);
    finger->letGo();
    finger->wait(60);
    EXPECT_EQ(place("nut"), "detached");
}

TEST_F(TakeDown, ANutGoesOnItsThreadOnlyOverTheBarrelInItsSeat) {
    start(kNut + R"(    keptBarrel: barrel
  barrel:
    class: RailPart
    at: [-60, 10]
    mass: 0.3
    points: {seat: [0, 0], off: {at: [0, 60], zone: 60}}
    AttachedBounds: seat > off
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: [-80..-40, 0..20, 20]}
)");
    play("nut to detached; barrel to detached");
    EXPECT_THAT(finger->play("nut to attached"), testing::HasSubstr("barrel must be in"));
    finger->letGoOfAll();
    EXPECT_NE(place("nut"), "attached");
    play("nut to detached; barrel to attached; nut to attached");
}

TEST_F(TakeDown, WhatIsTurnedNearlyOffGoesTheRestByItself) {
    start(R"(
  cap:
    class: SwungPart
    at: [0, 10]
    mass: 0.1
    points: {hinge: {at: [0, 0], zone: 60}, off: [40, 0]}
    AttachedBounds: hinge > off
    toAngle: [0, 80, 0]
    pushedOpen: [0, 0, 1]
    fallsShut: 180
    soundClipIn1: pinIn
    soundClipIn2: pinIn
    soundClipOut1: pinOut
    soundClipOut2: pinOut
    shape: {material: steel, box: [0..60, 0..20, 20]}
)");
    play("cap to unlatched 75%");
    EXPECT_EQ(place("cap"), "attached");
    play("cap to unlatched 93%");
    EXPECT_EQ(place("cap"), "detached");
}

TEST_F(TakeDown, AHandThatDrawsARodStraightOutNeedNotPushItFreeFirst) {
    start(R"(
  rod:
    class: WindingPart
    at: [0, 10]
    mass: 0.1
    points: {notch: [0, 0], freed: [-12, 0], off: {at: [90, 0], zone: 60}}
    AttachedBounds: [notch > freed, freed > off]
    soundIn: pinIn
    soundOut: pinOut
    shape: {material: steel, box: [-40..40, 5..15, 10]}
)");
    auto& rod = part<WindingPart>("rod");
    const Vec3 out = rod.AttachedBounds.back()->child(0)->position() - rod.object->position();
    ASSERT_TRUE(finger->grab(rod));
    finger->drag(-out / 3.0f);
    finger->letGo();
    finger->wait(60);
    EXPECT_EQ(place("rod"), "attached") << "pushed free it slides home";
    ASSERT_TRUE(finger->grab(rod));
    finger->drag(out * 1.2f);
    finger->letGo();
    finger->wait(60);
    EXPECT_EQ(place("rod"), "detached");
}

// A finger lies on its button while another one pushes it home.
TEST_F(TakeDown, APartPushedHomeAgainstItsButtonStaysThere) {
    start(R"(
  grip:
    class: LatchedPart
    at: [0, 10]
    mass: 0.1
    points: {seat: [0, 0], off: {at: [60, 0], zone: 60}}
    AttachedBounds: seat > off
    soundClipIn1: pinIn
    soundClipIn2: pinIn
    soundClipOut1: pinOut
    soundClipOut2: pinOut
    shape: {material: steel, box: [0..60, 0..20, 20]}
  button:
    class: ReleaseButton
    at: [-40, 0, 10]
    points: {rest: [0, 0], in: [0, 5]}
    moveBoundsObj: rest > in
    part: grip
    shape: {material: steel, box: [-50..-30, -10..10, 10]}
)");
    play("grip to detached");
    ASSERT_TRUE(finger->grab(part<DetailController>("button")));
    finger->wait(30);
    EXPECT_EQ(finger->play("grip to attached"), "");
    finger->wait(30);
    finger->letGoOfAll();
    finger->wait(60);
    EXPECT_EQ(place("grip"), "attached");
    play("button to pressed");
    EXPECT_EQ(place("grip"), "unlatched") << "a new press frees it";
}

namespace {

const std::string kLatch = R"(
  block:
    class: LatchedPart
    at: [0, 10]
    mass: 0.3
    points: {seat: [0, 0], off: {at: [80, 0], zone: 60}}
    AttachedBounds: seat > off
    unlatchedAt: 0.08
    soundClipIn1: pinIn
    soundClipIn2: click
    soundClipOut1: click
    soundClipOut2: pinOut
    shape: {material: steel, box: [-20..20, 0..20, 20]}
  button:
    class: ReleaseButton
    part: block
    freesAtTouch: yes
    at: [-40, 10]
    moveBoundsObj: {at: [-40, 10], on: frame, to: [-44, 10]}
    shape: {material: steel, box: [-46..-36, 4..16, 20]}
)";
const std::string kSleeve = R"(
  sleeve:
    class: TurnedPart
    at: [0, 10]
    mass: 0.3
    points: {seat: [0, 0], off: {at: [80, 0], zone: 60}}
    AttachedBounds: seat > off
    toAngle: [60, 0, 0]
    shape: {material: steel, box: [-20..20, 0..20, 20]}
)";

}  // namespace

TEST_F(TakeDown, AButtonFreesWhatIsDrawnAndAtATouchOnlyWhereTheSceneSaysSo) {
    for (const bool freesAtTouch : {true, false}) {
        std::string scene = kLatch;
        if (!freesAtTouch) scene.replace(scene.find("freesAtTouch: yes"), 17, "freesAtTouch: no");
        start(scene);
        ASSERT_TRUE(finger->grab(part<DetailController>("button")));
        finger->wait(4);
        EXPECT_EQ(place("block"), freesAtTouch ? "unlatched" : "attached");
        if (freesAtTouch) continue;
        finger->wait(60);
        const Vec3 out = normalised(DetailController::alongPath(part<LatchedPart>("block").AttachedBounds));
        finger->drag(-out * 0.05f);
        EXPECT_EQ(place("block"), "attached") << "held down, and not drawn the way that it comes out";
        finger->drag(out * 0.2f);
        EXPECT_EQ(place("block"), "unlatched");
    }
}

// Each is freed, drawn out some way and pushed back by the same hand, which then lets it go.
TEST_F(TakeDown, WhatLooksSeatedIsSeated) {
    struct Case {
        std::string scene, part, grip;
        float out, back;
    };
    const std::vector<Case> cases = {{kNut, "nut", "nut", 0.2f, 0.6f},
                                     {kSleeve, "sleeve", "sleeve", 0.2f, 0.6f},
                                     {kSleeve, "sleeve", "sleeve", 0, 0},
                                     {kLatch, "block", "button", 0.2f, 0.22f},
                                     {kLatch, "block", "button", 0, 0.12f}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.part + " drawn by " + std::to_string(c.out));
        start(c.scene);
        auto& drawn = part<DetailDetachable>(c.part);
        ASSERT_TRUE(finger->grab(part<DetailController>(c.grip)));
        finger->wait(90);
        ASSERT_NE(place(c.part), "attached");
        const Vec3 out = normalised(DetailController::alongPath(drawn.moveBoundsObj));
        if (c.out > 0) finger->drag(out * c.out);
        if (c.back > 0) finger->drag(-out * c.back);
        finger->letGo();
        finger->wait(60);
        EXPECT_EQ(place(c.part), "attached");
        EXPECT_TRUE(drawn.standsAt(drawn.moveBoundsObj));
    }
}
