#include "core/mechanisms/furniture/cleaning_kit.h"

#include "engine/scene/scene.h"

COMPONENT(CleaningRod);
COMPONENT(CleaningKit);

// ---- Rod ----

void CleaningRod::describe(Legs& legs) {
    legs.leg(seated).named("attached").along(AttachedBounds).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(drawn)
        .named("drawn")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(1).when([this] { return getInCurrentBoundsPercentPosition() < nearlyIn; }));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(seated, drawn).beyond(play).sound(soundOut1);
    legs.go(drawn, seated).below(play * 0.9f).sound(soundIn2);
    legs.slidesOff(drawn, soundOut2, soundIn1);
}

// ---- Case ----

void CleaningKit::describe(Legs& legs) {
    constexpr float kThrownOut = 0.5f;
    constexpr float kReturns = 0.08f;  // slowly enough for a jolt to be seen
    legs.leg(seated)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(1.5f))
        .spring(Spring::toStart(kReturns));
    legs.leg(comingOut)
        .named("comingOut")
        .along(PreAttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toEnd(1).when([this] { return getInCurrentBoundsPercentPosition() < kThrownOut; }));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(seated, comingOut).held().atEnd().placed(0.3f).sound(soundOut1);
    legs.go(comingOut, seated).held().atStart().placed(1).letGo().sound(soundIn2);
    legs.slidesOff(comingOut, soundOut2, soundIn1);
}

void CleaningKit::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (buttEnd) buttEnd->setActive(AttachedPhase == seated);
    if (AttachedPhase == seated) {
        const float pressed = getInCurrentBoundsPercentPosition();
        LockObj->setFromToAnglePercentRotation(pressed * pressed);
    } else {
        LockObj->SpringRotate(720 * kFrameTime, isOff() ? LockObj->fromAngle : LockObj->toAngle);
    }
}

void CleaningKit::jolt(float share) {
    if (AttachedPhase == seated) setInCurrentBoundsPercentPosition(share);
    if (isOff()) LockObj->setFromToAnglePercentRotation(share * share);
}
