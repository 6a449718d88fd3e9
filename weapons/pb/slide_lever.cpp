#include "weapons/pb/slide_lever.h"

#include "engine/scene/scene.h"
#include "weapons/pb/game.h"

COMPONENT(pbSlidePusher);

void pbSlidePusher::describe(Legs& legs) {
    constexpr float kSpeed = 0.25f;
    const auto isSafetyOff = is(weapon().safetyObj, DecockingSafety::off);
    legs.leg(seated)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(kSpeed))
        .spring(Spring::toStart(kSpeed));
    legs.leg(halfOut)
        .named("halfOut")
        .along(PreAttachedBounds)
        .pose(toAngle)
        .spring(Spring::toStart(2 * kSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(seated, halfOut).held().atEnd().when(isSafetyOff).placed(0.05f).sound(soundOut1);
    legs.go(halfOut, seated).atStart().letGo().sound(soundIn2);
    legs.go(halfOut, loose).held().atEnd().sound(soundOut2);
    legs.go(loose, halfOut)
        .held()
        .overZone()
        .when(isSafetyOff)
        .when(off(weapon().gripObj))
        .when({[this] { return weapon().slideObj->isWorking(); }, "the slide must be on"})
        .placed(0.95f)
        .sound(soundIn1);
}

void pbSlidePusher::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase == seated && weapon().slideObj->isWorking())
        turnPointTowards(tipPoint, LookToPoint->position());
}
