/*
 * Adds to the latched part a leg on which the grenade flies. tryFire takes it from its seat onto
 * that leg, and onCheckState waits for its end, where burst lights the flame and lays it ready
 * again.
 */
#include "core/mechanisms/feeding/grenade.h"

#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"

COMPONENT(Grenade);

void Grenade::describe(Legs& legs) {
    LatchedPart::describe(legs);
    Spring flight = Spring::toEnd(flightSpeed);
    if (isSlowed) flight.slowed();
    legs.leg(flying)
        .named("flying")
        .countsAs(loose)
        .along(FlightBounds)
        .tilting(0, fromAngle, spunAngle)
        .spring(flight);
}

void Grenade::onAllAttach() {
    if (!isLoadedAtStart || !game->isFiringGame()) return onAllDetach();
    LatchedPart::onAllAttach();
    FireCount = 0;
}

void Grenade::onAllDetach() {
    LatchedPart::onAllDetach();
    FireCount = 0;
}

bool Grenade::tryFire() {
    if (!isLatched()) return false;
    onTouchUp();  // no hand holds it back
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
    // The flame takes its place before the detach below, which may move the grenade.
    ExploseFlameObj->object->setPosition((Warhead ? Warhead : object)->position());
    ExploseFlameObj->Fire();
    // The base's version leaves FireCount alone; the override here would set it back to 0.
    LatchedPart::onAllDetach();
    onBurst();
}

void Grenade::physicsUpdate() {
    LatchedPart::physicsUpdate();
    unsetTouchingLayer((isLatched() && !comesOutByHand) || isFlying());
}
