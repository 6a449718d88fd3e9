/*
 * Lays out the phases of the bolt, its handle, the recoil spring and the end cap, and passes
 * fingers and positions between them on each update. The handle hands its drags to the bolt and,
 * pushed in, limits how far that goes back. The cap gives its finger to a latched stock, and the
 * spring measures where the cap stands to know how far it may come out. Each update override does
 * its own work before it calls the base.
 */
#include "weapons/sten/bolt.h"

#include <algorithm>

#include "engine/scene/scene.h"

COMPONENT(stenBolt);
COMPONENT(stenBoltHandler);
COMPONENT(stenRecoilCap);
COMPONENT(stenRecoil);

namespace {

// Gives back a question, not an answer, so that it can be asked again as the tip moves. It keeps
// the bare pointer, so the tip must outlive it. At 0.98 the spring still pushes, at 0.99 no
// longer.
Question isPushedBack(const PressedBack* springTip) {
    return [springTip] { return springTip->travelled() < 0.99f; };
}

}  // namespace

void stenBolt::describe(Legs& legs) {
    RearBolt::describe(legs);
    // isBlocked is filled in by stenGameCtrl::describe, so it is wrapped in later instead of being
    // read here.
    legs.also(inside).rearStop(frontSafeAt, later(isBlocked));
}

void stenBoltHandler::describe(Legs& legs) {
    BoltHandle::describe(legs);
    // When a move is merely foretold no touch has set canBeTap, so a closed bolt is enough. In
    // both cases a finger on the bolt itself forbids it.
    const Condition isTapped(
        [this] {
            const bool isAhead = way().isForetold() && bolt->isInside() && bolt->isOnFirePosition();
            return (canBeTap || isAhead) && !bolt->touchedDown;
        },
        "it must be tapped while the bolt is closed");
    legs.leg(pushedIn).named("pushedIn").along(FrontSafeBounds).pose(fromAngle).spring(Spring::toEnd(1));

    legs.go(seated, pushedIn).onRelease().when(isTapped).sound(soundFrontSafetyOn);
    // The handle keeps its phase while the bolt takes the push, and goes back no farther than
    // frontSafeAt.
    legs.go(pushedIn, pushedIn).held().anyPush().passTo(bolt);
    legs.go(pushedIn, seated).onRelease().when(isTapped).sound(soundFrontSafetyOff);
}

void stenBoltHandler::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    heldFor = 0;
    canBeTap = true;
    BoltHandle::onTouchDown(touch_position, pivot_point, touchIndex);
}

// The bolt has the finger from the first pass on: when that lets go of it, it may have been a tap.
void stenBoltHandler::afterOnUpdate() {
    // In seconds. A touch of 0.6 on a seated handle is a pull, not a tap, and canBeTap then stays
    // false until the next touch.
    constexpr float kLongest = 0.5f;
    heldFor += kFrameTime;
    // Whoever draws at it while it blocks the bolt wants it out.
    canBeTap &=
        AttachedPhase == pushedIn || (heldFor < kLongest && bolt->isInside() && bolt->isOnFirePosition());
    // The flag is cleared after checkRelease because isTapped reads it there. Cleared earlier, no
    // tap would count; left set, one tap could count again.
    if (canBeTap && !touchedDown && !bolt->touchedDown) {
        way().checkRelease();
        canBeTap = false;
    }
    BoltHandle::afterOnUpdate();
}

// The first latched stock in the list, or null without one. isCatch reads the same answer as yes
// or no.
DetailController* stenRecoilCap::handsOnTo() const {
    const auto fitted =
        std::find_if(stocks.begin(), stocks.end(), [](const auto* stock) { return stock->isLatched(); });
    return fitted == stocks.end() ? nullptr : *fitted;
}

// Held, the cap is pressed in to the end of AttachedBounds, turns to toAngle, and past 0.99 of the
// turn a push towards -X brings it out. Let go during the turn, it turns back and locks below
// 0.01.
void stenRecoilCap::describe(Legs& legs) {
    constexpr float kTurn = 180;
    legs.leg(locked)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(0.25f))
        .spring(Spring::toStart(0.25f));
    legs.leg(turning)
        .named("turning")
        .standing(PreAttachedBounds)
        .lever(0, fromAngle, toAngle)
        .whileHeld(Spring::turnTo(toAngle, kTurn))
        .spring(Spring::turnTo(fromAngle, kTurn));
    legs.leg(unlocked)
        .named("unlocked")
        .along(PreAttachedBounds)
        .pose(toAngle)
        .spring(Spring::toEnd(2).when(isPushedBack(springTip)));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(locked, turning).held().atEnd().sound(soundOut1);
    legs.go(turning, unlocked).held().beyond(0.99f).push(-X);
    legs.go(turning, locked).notHeld().below(0.01f).sound(soundIn2);
    legs.go(unlocked, locked).held().atStart().letGo().sound(soundIn2);  // and turns back as it comes out
    legs.drawnOff(unlocked, soundOut2, soundIn1);
}

void stenRecoilCap::afterOnUpdate() {
    if (touchedDown && handsOnTo()) ToggleTouchToOther(handsOnTo());
    DetailDetachable::afterOnUpdate();
}

void stenRecoil::describe(Legs& legs) {
    legs.leg(inside)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .rearStop(capAt, !off(cap))
        .spring(Spring::toEnd(2).when(isPushedBack(springTip)));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.drawnOff(inside, soundOut, soundIn);
}

void stenRecoil::afterOnUpdate() {
    if (AttachedPhase == inside && !cap->isOff()) {
        pushedToStart(cap->object);
        // A share of the spring's own path, kept within 0 and 1: a cap halfway along gives 0.5. It
        // is measured before the base update, so that the stop is up to date when the spring
        // moves.
        capAt = clamp01(shareOfPath(AttachedBounds, cap->object->position()));
    }
    DetailDetachable::afterOnUpdate();
    springTip->lateUpdate();
}
