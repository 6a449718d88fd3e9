#include "core/mechanisms/action/charging_handle.h"

COMPONENT(ChargingHandle);

static constexpr float kNotchSpeed = 360;  // in its notch, in degrees for each second

void ChargingHandle::describe(Legs& legs) {
    const auto pusher = [this] { return slide->isInside() && reachesSlide() ? slide : nullptr; };
    Leg& slot = legs.leg(inSlot)
                    .named("inSlot")
                    .along(moveBoundsObj)
                    .pose(fromAngle)
                    .pushedBack(pusher)
                    .clicking(soundForward, soundBack);
    if (homeSpeed > 0) slot.spring(Spring::toStart(homeSpeed).slowed());
    if (fromAngle == toAngle) return;

    constexpr float kEntered = 0.15f;  // a hand that only draws it back never goes quite straight
    const auto isNearlyIn = [this] { return getFromToAnglePercentRotation(0) > 0.5f; };
    slotEnd = moveBoundsObj->child(0);
    legs.leg(inNotch)
        .named("inNotch")
        .standing(slotEnd)
        .lever(0, fromAngle, toAngle)
        .spring(Spring::turnTo(toAngle, kNotchSpeed).when(isNearlyIn))
        .spring(Spring::turnTo(fromAngle, kNotchSpeed));
    legs.go(inSlot, inNotch).held().atEnd().push(Z).placed(kEntered).sound(soundLock);
    legs.go(inNotch, inSlot).below(0.7f * kEntered).sound(soundUnlock);
}

bool ChargingHandle::isDrawnForwards() const {
    constexpr float kDrawn = 0.15f;  // units
    return touchedDown && glm::dot(drag(), normalised(-seenWay(alongPath(moveBoundsObj)))) > kDrawn;
}

void ChargingHandle::afterOnUpdate() {
    DetailFixed::afterOnUpdate();
    if (state == inNotch && isDrawnForwards()) SpringRotate(kNotchSpeed, fromAngle);
    if (!slide->isInside() || !reachesSlide()) return;
    if (way().isDrawn() || state == inNotch) {
        slide->pushedToEnd(slidePusher);
    } else if (!way().isLed()) {  // one on which a hand only rests stays there, and holds nothing back
        if (goesAlong()) pushedToEnd(handlePusher);
        pushedToStart(handlePusher);
    }
}
