/*
 * Keeps two plates in step: one that changes between `inside` and `loose` makes the other take the
 * same leg, and one carried by hand places the other beside it on each update.
 */
#include "core/mechanisms/action/locking_flap.h"

COMPONENT(LockingFlap);

void LockingFlap::describe(Legs& legs) {
    RailPart::describe(legs);
    if (worksOut > 0) legs.also(inside).whileHeld(Spring::toEnd(worksOut));
    for (const auto& [from, to] : {std::pair<int, int>{inside, loose}, {loose, inside}})
        legs.also(from, to).then([this, next = to] { other->way().take(next); });
    // Whichever of the two is held, and on whichever side the bolt lies: both go on.
    legs.also(loose, inside).anyPush().letGo();
    if (worksOut > 0) legs.also(loose, inside).onceMovedAway().placed(1);
}

void LockingFlap::onTouchUp() {
    // Undoes the kinematic state that `takeOtherAlong` sets, or the other plate would stay hanging
    // where the hand let go.
    if (touchedDown && isOff() && other->body()) other->body()->setKinematic(false);
    RailPart::onTouchUp();
}

void LockingFlap::afterOnUpdate() {
    RailPart::afterOnUpdate();
    if (AttachedPhase == inside && !touchedDown) spread();
    if (isOff() && touchedDown && other->body()) takeOtherAlong();
}

void LockingFlap::spread() {
    constexpr float kSpread = 0.1f;  // of the carrier's travel
    // At 0.05 of the carrier's travel this gives 0.5, halfway to `fromAngle`; from 0.1 on, or with
    // the carrier out, it gives 1.
    const float open = boltCarrier->isInside() ? clamp01(boltCarrier->getOpenPercent() / kSpread) : 1;
    setFromToAnglePercentRotation(lockedAngle, fromAngle, open);
}

void LockingFlap::takeOtherAlong() {
    constexpr Vec3 kBeside{0, 0, -0.09f};
    other->body()->setKinematic(true);
    other->object->setPosition(object->position() + kBeside);
    other->object->setRotation(object->rotation());
}
