#include "core/mechanisms/takedown/turned_part.h"

COMPONENT(TurnedPart);

void TurnedPart::describe(Legs& legs) {
    constexpr int kAlongBore = 0;
    constexpr float kTurnedFree = 0.05f;
    const auto isLeftInSeat = [this, &legs] { return !isUsedTurned && legs.progress() < 2 * kTurnedFree; };
    legs.leg(locked)
        .named("attached")
        .standing(AttachedBounds)
        .lever(kAlongBore, fromAngle, toAngle)
        .whileHeld(Spring::turnTo(toAngle, turningSpeed))
        .spring(Spring::turnTo(fromAngle, turningSpeed));
    legs.leg(onRail)
        .named("onRail")
        .along(AttachedBounds)
        .pose(toAngle)
        .spring(flight())
        .spring(Spring::toEnd(1).when(later(isPushedOut)))
        .spring(Spring::toStart(1).when(isLeftInSeat));
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    legs.go(locked, onRail).held().atEnd().anyPush().placed(kTurnedFree).sound(soundOut2);
    legs.go(onRail, locked).atStart().letGo().sound(soundIn2);
    legs.slidesOff(onRail, soundOut3, soundIn1);
}

void TurnedPart::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    DetailDetachable::onTouchDown(touch_position, pivot_point, touchIndex);
    if (AttachedPhase == locked) soundCtrl->PlaySound(soundOut1);
}
