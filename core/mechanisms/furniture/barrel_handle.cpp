#include "core/mechanisms/furniture/barrel_handle.h"

COMPONENT(BarrelHandle);

void BarrelHandle::describe(Legs& legs) {
    constexpr float kSpeed = 180;
    const auto isRaised = [this] { return barrel->touchedDown || barrel->AttachedPhase != barrel->home(); };
    legs.leg(0)
        .spring(Spring::turnTo(toAngle, kSpeed).when(isRaised))
        .spring(Spring::turnTo(fromAngle, kSpeed));
}

void BarrelHandle::afterOnUpdate() {
    DetailFixed::afterOnUpdate();
    const bool isSeated = barrel->AttachedPhase == barrel->home();
    if (touchedDown && !barrel->touchedDown && (!isSeated || frees())) ToggleTouchToOther(barrel);
}
