/*
 * Gives the rod of the gas system a second resting place below its seat, and turns the guide of
 * the recoil spring. The rod's legs say how it moves between seat, lowered place and the way out;
 * the update after them keeps track of whether it has lain low, which decides where its spring
 * takes it.
 */
#include "weapons/svd/parts.h"

COMPONENT(svdRod);
COMPONENT(svdGuide);

void svdRod::describe(Legs& legs) {
    GasRod::describe(legs);
    const Condition isPistonOff = off(piston);
    legs.also(seated, comingOut).orOnwards().when(isPistonOff);
    legs.also(comingOut).slidingHome(1);
    legs.go(comingOut, seated).notHeld().atStart().anyPush().placed(0).sound(soundIn2);
    legs.leg(lowered)
        .named("lowered")
        .along(LoweredBounds)
        .pose(fromAngle)
        .spring(Spring::toEnd(1).when([this] { return staysLow(); }))
        .spring(Spring::toStart(1));
    const Condition isPistonClear = !is(piston, GasPiston::comingOut);
    legs.go(seated, lowered).held().beyond(0.8f).push(-Z).when(isPistonClear).placed(0.1f).sound(soundOut1);
    legs.go(lowered, comingOut).held().atStart().when(isPistonOff).placed(0.1f).sound(soundOut1);
    legs.go(lowered, seated).atStart().orFree().when(isPistonClear).placed(1).letGo().sound(soundIn2);
}

// Lowered a little, or lifted a little, it goes on by itself.
bool svdRod::staysLow() const {
    // The threshold depends on the side it comes from. On the way down it stays low from beyond
    // 0.25; after it has lain low, lifting it to 0.75 or less sends it back up.
    constexpr float kLowered = 0.25f;
    return travelled() > (hasLainLow ? 1 - kLowered : kLowered);
}

void svdRod::afterOnUpdate() {
    constexpr float kThere = 0.99f;
    GasRod::afterOnUpdate();
    // This is set only when no hand is on it and it has passed 0.99, and it is cleared as soon as
    // the rod leaves the lowered phase, so the next lowering starts with the small threshold.
    hasLainLow = AttachedPhase == lowered && (hasLainLow || (!touchedDown && travelled() > kThere));
    if (touchedDown && AttachedPhase == seated && slide->isInside()) slide->pushedToEnd(slidePusher);
}

void svdGuide::created() {
    PointsAt::created();
    // The rotation is kept before the guide first follows anything, to have a pose to return to
    // when its cover is off.
    drawn = object->localRotation();
}

void svdGuide::follow() {
    if (cover->isOff()) {
        object->setLocalRotation(drawn);
    } else {
        PointsAt::follow();
    }
}
