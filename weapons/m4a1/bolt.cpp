/*
 * Describes the firing pin and its small retaining pin, which follow each other's state without a
 * call between them. Drawing the first sends the second out, and its return lets the second back
 * in.
 */
#include "weapons/m4a1/bolt.h"

#include "weapons/m4a1/game.h"

COMPONENT(m4a1Striker);
COMPONENT(m4a1StrikerPin);

namespace {

// Keep inside first: m4a1Slide::canAttachTheSlide() can't see this enum and compares the firing
// pin's phase with 0.
enum Phase { inside, comingOut };

}  // namespace

void m4a1Striker::describe(Legs& legs) {
    constexpr float kHalf = 0.5f;
    const auto isStruck = [this] { return weapon().hammerObj->isOnFiringPin() ? 1.0f : 0.0f; };
    legs.leg(inside).named("attached").along(AttachedBounds).pose(fromAngle).driven(isStruck);
    // It settles at the nearer end: at 0.3 it is drawn back in, at 0.7 it goes on out.
    legs.leg(comingOut)
        .named("comingOut")
        .along(PreAttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(1).when([this] { return getInCurrentBoundsPercentPosition() < kHalf; }))
        .spring(Spring::toEnd(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(inside, comingOut).held().push(X).placed(0.06f).sound(soundOut1);
    legs.go(comingOut, inside).below(0.03f).placed(0).letGo().sound(soundIn2);
    legs.slidesOff(comingOut, soundOut2, soundIn1).when(off(weapon().slideObj) && in(weapon().boltLockObj));
}

void m4a1StrikerPin::describe(Legs& legs) {
    const Condition isFiringPinIn = in(weapon().strikerObj);
    const Condition isFiringPinDrawn = !isFiringPinIn;
    legs.leg(inside)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toEnd(0.5f).when(isFiringPinDrawn))
        .spring(Spring::toStart(0.25f));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    // The spring above brings it to this end once the firing pin is drawn.
    legs.go(inside, loose).atEnd().when(isFiringPinDrawn);
    legs.go(loose, inside).when(isFiringPinIn).placed(1).letGo();
}
