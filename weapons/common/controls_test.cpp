// Parts that hinge, are screwed off, or go on from place to place at a touch.
#include "core/mechanisms/feeding/built_in_magazine.h"
#include "core/mechanisms/fire_control/selector.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/mechanisms/takedown/screwed_part.h"
#include "testing/block.h"

namespace {

// Each test builds its few parts from an inline description, so the angles and places it expects
// can be read off the fields just above the checks.
class Controls : public BlockTest {
protected:
    // The wait afterwards gives the part time to finish turning, so that its place and angle can
    // be read as soon as this returns.
    void tap(DetailController& touched) {
        finger->grab(touched);  // which lets go of it at once
        finger->letGoOfAll();
        finger->wait(60);
    }
};

}  // namespace

TEST_F(Controls, ATappedSelectorTurnsRoundAtItsLastPlace) {
    start(R"(
  selector:
    class: FireSelector
    at: [0, 20]
    goesAtTouch: yes
    fromAngle: [0, 10, 0]
    toAngle: [0, 70, 0]
    singleAngle: [0, 10, 0]
    safeAngle: [0, 40, 0]
    autoAngle: [0, 70, 0]
    angle: autoAngle
    atStart: automatic
    soundToggle: safetyOn
    shape: {material: steel, box: [-20..20, 10..30, 30]}
)");
    auto& selector = part<FireSelector>("selector");
    EXPECT_EQ(place("selector"), "automatic");
    // By angle the places lie in the order single (10), safe (40), automatic (70). From automatic
    // the taps run down to single, turn round there, come back up to automatic and turn again, so
    // five of them pass both ends.
    for (const char* next : {"safe", "single", "safe", "automatic", "safe"}) {
        tap(selector);
        EXPECT_EQ(place("selector"), next);
    }
    // The fifth tap ends at safe, so the object itself must stand at `safeAngle`, 40 about y, and
    // not only report that place.
    EXPECT_NEAR(selector.object->localEuler().y, 40, 0.1f);
}

TEST_F(Controls, AHingedPartSwingsAboutAnyAxisToItsRest) {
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
    // Every angle of the crane lies about x, so that one component tells how far it has swung.
    const auto angle = [this] { return part<HingedReceiver>("crane").object->localEuler().x; };
    play("crane to open");
    finger->wait(60);
    // Opened, it settles at `restAngle`, 50, and not at the end of its way, 90.
    EXPECT_NEAR(angle(), 50, 0.5f);
    play("crane to closed");
    EXPECT_NEAR(angle(), 0, 0.1f);
    // Without the swing nothing carries it on to 50, so it has to stay below 45.
    part<HingedReceiver>("crane").swingsOpen = never;
    play("crane to open");
    EXPECT_LT(angle(), 45) << "it stays where it is let go";
    // It is closed before the new start, so finding it detached afterwards shows that
    // `isOffAtStart` put it there.
    play("crane to detached; crane to closed");
    game->StartGame(GameController::attaching);
    EXPECT_EQ(place("crane"), "detached");
}

TEST_F(Controls, ALegMayBeFoldedToEitherSide) {
    start(R"(
  leg:
    class: FoldingLeg
    at: [0, 0]
    fromAngle: [0, 20, 0]
    middleAngle: [0, 90, 0]
    toAngle: [0, 160, 0]
    tableAngle: [0, 90, 0]
    isFoldedAtStart: yes
    soundToggle: clickHard
    shape: {material: steel, box: [0..80, -4..4, 40]}
)");
    EXPECT_EQ(place("leg"), "folded");
    // The last move ends where the leg began, so its angle must be `fromAngle` again, 20 about y.
    play("leg to spread; leg to foldedForward; leg to folded");
    EXPECT_NEAR(part<FoldingLeg>("leg").object->localEuler().y, 20, 0.1f);
}

TEST_F(Controls, WhatIsScrewedOffNeedsNoBarrel) {
    start(R"(
  cap:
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
)");
    // Both bounds share the point `unscrewed`: the cap turns along the first and leaves along the
    // second. Standing at `AttachedBounds` again shows that it came back over both, with no other
    // part in the scene.
    play("cap to detached; cap to attached");
    EXPECT_TRUE(part<ScrewedPart>("cap").standsAt(part<ScrewedPart>("cap").AttachedBounds));
}

TEST_F(Controls, AFloorplateWithoutAWayOffCountsAsOffWhileItIsOpen) {
    start(R"(
  floorplate:
    class: HingedFloorplate
    at: [40, 10]
    mass: 0.1
    points: {shut: [0, 0], unhooked: [1, 0]}
    AttachedBounds0: shut > unhooked
    toAngle: [0, 80, 0]
    MagazineBulletsObj: cartridges
    soundIn2: guardClose
    soundOut1: guardOpen
    shape: {material: steel, box: [-40..40, 2..14, 20]}
  cartridges:
    class: BuiltInMagazine
    at: [0, 0]
    touch: no
    columns: 1
    bullets: {count: 3, at: [0, -5], step: [0, -4], shape: {material: steel, box: [0..2, -6..-4, 2]}}
)");
    // Its points are only `shut` and `unhooked`, with none to lie at when taken off, so being open
    // has to satisfy `off`. The cartridges named in `MagazineBulletsObj` follow it: out of place
    // while it is open, in place once it is shut.
    play("floorplate to open");
    EXPECT_TRUE(off(&part<HingedFloorplate>("floorplate"))());
    EXPECT_FALSE(part<BuiltInMagazine>("cartridges").isInPlace());
    play("floorplate to attached");
    EXPECT_TRUE(part<BuiltInMagazine>("cartridges").isInPlace());
    // A game of putting together starts with the parts off, which for this one means open.
    game->StartGame(GameController::attaching);
    EXPECT_EQ(place("floorplate"), "open");
}
