#include "weapons/cz75/game.h"

COMPONENT(cz75GameCtrl);

void cz75GameCtrl::describe() {
    HammerPistol::describe(recoilObj, barrelObj);

    keepOnPin(safetyObj);
    // Until the trigger is nearly pulled a block keeps the firing pin back.
    hammerObj->strikesWhen = [this] { return triggerObj->triggeredPercent > 0.7f; };
}
