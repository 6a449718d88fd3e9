/*
 * Adds to the common mechanisms what links the FN FAL's parts: lever and lower receiver, carrier
 * and charging handle, piston and gas plug.
 */
#include "weapons/fnfal/parts.h"

COMPONENT(fnfalHandLever);
COMPONENT(fnfalLowerLock);
COMPONENT(fnfalLower);
COMPONENT(fnfalSlide);
COMPONENT(fnfalGasPort);
COMPONENT(fnfalPiston);

void fnfalLowerLock::describe(Legs& legs) {
    LockLever::describe(legs);
    legs.also(locked, open).passTo(lower);
}

void fnfalLower::describe(Legs& legs) {
    HingedReceiver::describe(legs);
    const Condition isUnlocked = is(takedownLever, LockLever::open);
    legs.also(closed, open).when(isUnlocked);
    legs.go(closed, open).notHeld().anyPush().when(isUnlocked).placed(0.1f).sound(soundOpen);
    // Shutting the lower locks the lever by itself, since the controller bars the lever while the
    // receiver is open.
    legs.also(open, closed).then([this] { takedownLever->way().take(LockLever::locked); });
}

void fnfalSlide::afterOnUpdate() {
    // With the cover off or the receiver open the hand keeps the carrier itself.
    if (touchedDown && isInside() && isCovered()) ToggleTouchToOther(chargingHandle);
    SlotCarrier::afterOnUpdate();
}

void fnfalPiston::Fire() {
    // A plug still on its rail takes the gas: it flies off, and the return skips the piston's
    // stroke, so the action doesn't cycle.
    if (gasPlug->AttachedPhase == TurnedPart::onRail) return gasPlug->blowOff();
    GasPiston::Fire();
}
