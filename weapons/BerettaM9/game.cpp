/*
 * Builds on HammerPistol::describe, passing spring and barrel in the order they come out, then
 * ties in the lever and safety.
 */
#include "weapons/BerettaM9/game.h"

COMPONENT(BerettaM9_GameCtrl);

void BerettaM9_GameCtrl::describe() {
    HammerPistol::describe(recoilObj, barrelObj);
    keepOnLever(slideLockObj, safetyObj);
}
