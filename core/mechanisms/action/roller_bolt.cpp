#include "core/mechanisms/action/roller_bolt.h"

#include "core/parts/workbench.h"

COMPONENT(RollerBolt);

void RollerBolt::describe(Legs& legs) {
    constexpr float kSpeed = 360;
    const Condition isCarrierOff = off(boltCarrier);
    legs.leg(inside)
        .named("attached")
        .along(LockedBounds)
        .lever(0, fromAngle, toAngle)
        .driven([this] { return curveLocked.at(getUnlocked()); }, !isCarrierOff)
        .spring(Spring::turnTo(fromAngle, kSpeed))
        .whileHeld(Spring::turnTo(toAngle, kSpeed));
    // Let go half-way it goes home: what only seems to sit in its carrier would keep that out of the weapon.
    legs.leg(comingOut).named("comingOut").along(AttachedBounds).pose(toAngle).spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(inside, comingOut).held().atEnd().push(-X).when(isCarrierOff).placed(0.1f).sound(soundOut1);
    legs.go(comingOut, inside).atStart().orFree().placed(1).letGo().sound(soundIn2);
    legs.slidesOff(comingOut, soundOut2, soundIn1).when(isCarrierOff);
}

void RollerBolt::afterOnStart() {
    game->bar(this, !off(this) && !off(boltCarrier));
}

void RollerBolt::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    const float unlocked =
        AttachedPhase == inside ? clamp01(getInCurrentBoundsPercentPosition(LockedBounds)) : 1;
    for (DetailController* roller : rollers)
        roller->setInCurrentBoundsPercentPosition(curveRoller.at(unlocked));
}
