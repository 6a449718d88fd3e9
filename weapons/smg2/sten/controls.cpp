/*
 * Describes how the Sten's magazine housing turns and its selector slides, and what its stock does
 * when the whole weapon is put together.
 */
#include "weapons/smg2/sten/controls.h"

#include "engine/scene/scene.h"

COMPONENT(stenMagReceiver);
COMPONENT(stenSelector);
COMPONENT(stenStock);

void stenMagReceiver::describe(Legs& legs) {
    // Only this leg has a spring: locked, the housing turns back by itself, while turned it stays
    // where the hand leaves it.
    legs.leg(locked).named("locked").lever(0, fromAngle, toAngle).spring(Spring::turnTo(fromAngle, 180));
    legs.leg(turned).named("turned").lever(0, fromAngle, toAngle);

    // The gap between 0.06 and 0.03 keeps a trembling hand from switching to and fro.
    legs.go(locked, turned).held().beyond(0.06f).sound(soundOut);
    legs.go(turned, locked).held().below(0.03f).letGo().sound(soundIn);
}

void stenSelector::describe(Legs& legs) {
    legs.leg(single).named("single").along(moveBoundsObj).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(automatic).named("automatic").along(moveBoundsObj).pose(fromAngle).spring(Spring::toEnd(1));
    legs.go(single, automatic).held().letGo().sound(soundToggle);
    legs.go(automatic, single).held().letGo().sound(soundToggle);
}

void stenStock::onAllAttach() {
    // A spare stock must stay off when all other parts go on, so it turns the call round.
    if (isSpare) {
        onAllDetach();
    } else {
        LatchedPart::onAllAttach();
    }
}
