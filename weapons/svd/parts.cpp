#include "weapons/svd/parts.h"

COMPONENT(svdRod);
COMPONENT(svdGuide);

void svdRod::describe(Legs& legs) {
    constexpr float kLowered = 0.3f;  // from there it goes on by itself
    GasRod::describe(legs);
    const Condition isPistonOff = off(piston);
    legs.also(seated, comingOut).orOnwards().when(isPistonOff);
    legs.also(comingOut).slidingHome(1);
    legs.go(comingOut, seated).notHeld().atStart().anyPush().placed(0).sound(soundIn2);
    legs.leg(lowered)
        .named("lowered")
        .along(LoweredBounds)
        .pose(fromAngle)
        .spring(Spring::toEnd(1).when([this] { return travelled() > kLowered; }))
        .spring(Spring::toStart(1));
    const Condition isPistonClear([this] { return piston->AttachedPhase != GasPiston::comingOut; },
                                  "the piston is on its way");
    legs.go(seated, lowered).held().beyond(0.8f).push(-Z).when(isPistonClear).placed(0.1f).sound(soundOut1);
    legs.go(lowered, comingOut).held().atStart().when(isPistonOff).placed(0.1f).sound(soundOut1);
    legs.go(lowered, seated).atStart().orFree().when(isPistonClear).placed(1).letGo().sound(soundIn2);
}

void svdRod::afterOnUpdate() {
    GasRod::afterOnUpdate();
    if (touchedDown && AttachedPhase == seated && slide->isInside()) slide->pushedToEnd(slidePusher);
}

void svdGuide::created() {
    PointsAt::created();
    drawn = object->localRotation();
}

void svdGuide::follow() {
    if (off(cover)()) {
        object->setLocalRotation(drawn);
    } else {
        PointsAt::follow();
    }
}
