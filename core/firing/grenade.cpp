/*
 * Fires a latched grenade and follows it until it bursts: tryFire puts it on its flying leg, the
 * spring of that leg takes it to the end, and onCheckState finds it there and bursts it.
 */
#include "core/firing/grenade.h"

#include "core/game/game_controller.h"
#include "core/parts/root_detail.h"

COMPONENT(Grenade);

void Grenade::describe(Legs& legs) {
    LatchedPart::describe(legs);
    legs.leg(flying)
        .named("flying")
        .countsAs(loose)
        .along(FlightBounds)
        .tilting(0, fromAngle, spunAngle)
        .whileHeld(Spring::toEnd(flightSpeed))
        .spring(Spring::toEnd(flightSpeed));
}

void Grenade::onAllDetach() {
    LatchedPart::onAllDetach();
    FireCount = 0;
}

bool Grenade::tryFire() {
    if (!isLatched()) return false;
    ++FireCount;
    way().take(flying);
    LaunchFlameObj->Fire();
    ShakerObj->Kick(kick);
    onLaunched();
    return true;
}

void Grenade::onCheckState() {
    LatchedPart::onCheckState();
    if (isFlying() && hasArrived()) burst();
}

void Grenade::burst() {
    ExploseFlameObj->object->setPosition(object->position());
    ExploseFlameObj->Fire();
    // Calls the base on purpose: the override here would also set FireCount back to 0.
    LatchedPart::onAllDetach();
}

void Grenade::physicsUpdate() {
    LatchedPart::physicsUpdate();
    unsetTouchingLayer(isLatched() || isFlying());
}
