#include "core/mechanisms/action/rotating_bolt.h"

#include "core/parts/workbench.h"

COMPONENT(RotatingBolt);

void RotatingBolt::describe(Legs& legs) {
    constexpr float kSpeed = 0.5f;
    const bool leavesLocked = same(AttachedBounds->position(), LockedBounds->position());
    const Vec3& exitPose = leavesLocked ? fromAngle : toAngle;
    const Condition isCarrierOff = off(boltCarrier);
    legs.leg(inside)
        .named("attached")
        .along(LockedBounds)
        .tilting(axis, fromAngle, toAngle)
        .driven([this] { return boltCarrier->getUnlockedPercent(); }, !isCarrierOff)
        .spring(Spring::toEnd(kSpeed))
        .whileHeld(leavesLocked ? Spring::toStart(kSpeed) : Spring::toEnd(kSpeed));
    legs.leg(comingOut)
        .named("comingOut")
        .along(AttachedBounds)
        .pose(exitPose)
        .spring(Spring::toStart(kSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(exitPose);

    Transition& out = legs.go(inside, comingOut).held().when(isCarrierOff).placed(0.1f).sound(soundOut1);
    leavesLocked ? out.atStart() : out.atEnd();
    if (camPin) out.when(off(camPin));
    // The hand that draws it out goes a little to and fro: that doesn't put it back.
    legs.go(comingOut, inside)
        .atStart()
        .orFree()
        .when({[this] { return !touchedDown || way().hasComeFrom(loose); }, "a hand must be putting it in"})
        .letGo()
        .sound(soundIn2);
    legs.slidesOff(comingOut, soundOut2, soundIn1).when(isCarrierOff);
}

void RotatingBolt::afterOnStart() {
    game->bar(this, !off(this) && !off(boltCarrier));
}

void RotatingBolt::afterOnUpdate() {
    const bool isPinned = AttachedPhase == inside && camPin && !camPin->isOff();
    if (touchedDown && isPinned) ToggleTouchToOther(camPin);
    DetailDetachable::afterOnUpdate();
}
