#include "core/mechanisms/takedown/latched_part.h"

#include <algorithm>
#include <array>

#include "core/parts/fingers.h"
#include "core/parts/workbench.h"

COMPONENT(LatchedPart);
COMPONENT(SwungPart);
COMPONENT(LuggedPart);
COMPONENT(ReleaseButton);

void LatchedPart::describe(Legs& legs) {
    legs.leg(latched).named("attached").along(AttachedBounds).pose(fromAngle);
    Leg& rail = legs.leg(unlatched).named("unlatched").along(AttachedBounds).pose(fromAngle);
    if (tippedAngle != kNoAngle) rail.tipping(fromAngle, tippedAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    const Transition& comesOut =
        legs.go(latched, unlatched).beyond(0.02f).placed(unlatchedAt).sound(soundClipOut1);
    static constexpr float kSeated = 0;
    legs.also(latched).rearStop(
        kSeated, {[&legs, &comesOut] { return !legs.isAllowed(comesOut); }, "it is held in its seat"});
    // The hand that takes hold of it there trembles, and doesn't want it shut again.
    constexpr float kMeant = 0.04f;
    legs.go(unlatched, latched)
        .below(latchedBelow())
        .when({[this] { return !touchedDown || draggedBy() > kMeant || way().isForetold(); },
               "the hand must draw it on"})
        .placed(0)
        .letGo()
        .sound(soundClipIn2);
    legs.go(unlatched, loose).atEnd().orLedAside().sound(soundClipOut2);
    legs.go(loose, unlatched).overZone().placed(0.9f).sound(soundClipIn1);
}

bool LatchedPart::isTakenBy(const DetailController& hold) const {
    return hold.frees(ReleaseButton::pressed) == this || DetailDetachable::isTakenBy(hold);
}

void SwungPart::describe(Legs& legs) {
    legs.leg(latched).named("attached").standing(AttachedBounds).pose(fromAngle);
    Leg& open = legs.leg(unlatched).named("unlatched").standing(AttachedBounds).turning(fromAngle, toAngle);
    if (fallsShut > 0) open.spring(Spring::turnTo(fromAngle, fallsShut));
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    legs.go(latched, unlatched).held().push(pushedOpen).placed(0.1f).sound(soundClipOut1);
    legs.go(unlatched, latched).below(0.05f).orFree().placed(0).letGo().sound(soundClipIn2);
    legs.go(unlatched, loose).beyond(0.99f).orFree().sound(soundClipOut2);
    legs.go(loose, unlatched)
        .held()
        .overZone(AttachedBounds)
        .push(-pushedOpen)
        .placed(0.95f)
        .sound(soundClipIn1);
}

void LuggedPart::describe(Legs& legs) {
    constexpr int kAlongBore = 0;
    constexpr float kTurnsHome = 360;  // degrees for each second
    legs.leg(latched)
        .named("attached")
        .standing(AttachedBounds)
        .pose(fromAngle)
        .spring(Spring::turnTo(fromAngle, kTurnsHome));
    legs.leg(unlatched)
        .named("unlatched")
        .standing(AttachedBounds)
        .lever(kAlongBore, fromAngle, toAngle)
        .fallingHome();
    legs.leg(onRail).named("onRail").along(AttachedBounds).pose(toAngle).spring(flight());
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    legs.go(latched, unlatched).held().anyPush().placed(unlatchedAt).posed().sound(soundClipOut1);
    legs.go(unlatched, latched).below(0.1f).letGo().sound(soundClipIn2);
    legs.go(unlatched, onRail).beyond(0.9f).orDrawnOut();
    legs.go(onRail, unlatched).atStart();
    legs.slidesOff(onRail, soundClipOut2, soundClipIn1);
}

void ReleaseButton::describe(Legs& legs) {
    Leg& moving = legs.leg(out)
                      .named("out")
                      .along(moveBoundsObj)
                      .whileHeld(Spring::toEnd(speed))
                      .spring(Spring::toStart(speed))
                      .clicking(nullptr, nullptr, soundPush);
    Leg& there = legs.leg(pressed).named("pressed").along(moveBoundsObj);
    if (screwedAngle == kNoAngle) {
        moving.pose(fromAngle);
        there.pose(fromAngle);
    } else {
        moving.tilting(axisOf(screwedAngle - fromAngle), fromAngle, screwedAngle);
        there.pose(screwedAngle);
    }

    const bool isOnLatch = latchedPart();
    const Condition caught = later(isCaught);
    const bool isScrew = screwedAngle != kNoAngle;
    // On its way in and out the part presses on the button; a screw waits for it.
    const auto isKeptIn = [this, caught, isScrew] { return !caught() && (isScrew || !off(part)()); };
    if (isOnLatch && !isScrew) moving.driven([] { return 1; }, isKeptIn);
    const auto unlatch = [this] {
        if (LatchedPart* latched = latchedPart()) latched->Unlatch();
        const Fingers& fingers = *game->fingers();
        heldBeside = fingers.touchedDetail_1 == this ? fingers.touchedDetail_2 : fingers.touchedDetail_1;
    };
    const Condition isDone(
        [this, isOnLatch, caught, isKeptIn] {
            return isOnLatch ? !isKeptIn() : !part->touchedDown && (!caught() || isLeft());
        },
        "what it frees must be off, or left alone");
    Transition& frees = legs.go(out, pressed)
                            .held()
                            .atEnd()
                            .when(isOnLatch ? caught : Condition())
                            .when({[this] { return !isSpent; }, "it has to be let go first"})
                            .then(unlatch)
                            .passTo(part);
    if (isOnLatch && !freesAtTouch) isScrew || pushesOut ? frees.pressedOn() : frees.drawnAt();
    // Who takes hold of it again to draw the part means that one.
    const Condition isUnlatched([this] { return latchedPart()->AttachedPhase == LatchedPart::unlatched; },
                                "what it frees must be unlatched");
    legs.go(pressed, pressed).held().anyPush().when(isOnLatch ? isUnlatched : Condition()).passTo(part);
    legs.go(pressed, out).notHeld().anyPush().when(isDone);
}

void ReleaseButton::afterOnStart() {
    if (!isCaught.isSaid()) isCaught = in(part);
    if (!latchedPart()) game->bar(part, isCaught.get() && !held(part) && !is(this, pressed));
}

void ReleaseButton::afterOnUpdate() {
    DetailFixed::afterOnUpdate();
    isSpent = latchedPart() && touchedDown && (isSpent || !isCaught());
    // Whoever takes hold of the part now has it from the button.
    if (state == pressed && part->touchedDown) part->touchedDownByOther = true;
    if (heldBeside && !heldBeside->touchedDown) heldBeside = nullptr;
}

bool ReleaseButton::isLeft() const {
    const Fingers& fingers = *game->fingers();
    return std::ranges::any_of(std::array{fingers.touchedDetail_1, fingers.touchedDetail_2},
                               [this](const DetailController* touched) {
                                   return touched && touched != this && touched != part &&
                                          touched != heldBeside;
                               });
}
