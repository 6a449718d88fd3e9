/*
 * Turns the magazine housing between its two phases, and sends a spare stock off the weapon when
 * everything is to be attached.
 */
#include "weapons/sten/controls.h"

#include "engine/scene/scene.h"

COMPONENT(stenMagReceiver);
COMPONENT(stenStock);

void stenMagReceiver::describe(Legs& legs) {
    legs.leg(locked).named("locked").lever(0, fromAngle, toAngle).spring(Spring::turnTo(fromAngle, 180));
    legs.leg(turned).named("turned").lever(0, fromAngle, toAngle);

    // Between 0.03 and 0.06 the phase stays as it was, so a trembling finger can't flip it.
    legs.go(locked, turned).held().beyond(0.06f).sound(soundOut);
    legs.go(turned, locked).held().below(0.03f).letGo().sound(soundIn);
}

void stenStock::onAllAttach() {
    if (isSpare) {
        onAllDetach();
    } else {
        LatchedPart::onAllAttach();
    }
}
