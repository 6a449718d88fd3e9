/*
 * Keeps a part's state number and its body in step with the leg that its way is on: a pass moves
 * first, then runs the class's own rules, then looks for transitions.
 */
#include "core/parts/stateful_part.h"

void StatefulPart::onStart() {
    DetailController::onStart();
    state = way().current().state;
}

void StatefulPart::onUpdate() {
    way().move();
    beforeCheck();
    way().check();
}

void StatefulPart::onTouchUp() {
    const bool wasHeld = touchedDown;
    DetailController::onTouchUp();
    if (!way().current().isLoose && body()) body()->setKinematic(true);
    if (wasHeld) way().checkRelease();
}

void StatefulPart::changeLeg(const Leg& next) {
    way().enter(next.number);
    state = next.state;
    // A part that comes loose while a finger holds it stays kinematic.
    if (RigidBody* rigid = body()) rigid->setKinematic(!next.isLoose || touchedDown);
}

void StatefulPart::beginOn(int leg, float fraction) {
    way().begin(leg, fraction);
    const Leg& begun = way().current();
    state = begun.state;
    if (RigidBody* rigid = body()) rigid->setKinematic(!begun.isLoose);
    if (begun.isLoose) DetailController::onAllDetach();
}
