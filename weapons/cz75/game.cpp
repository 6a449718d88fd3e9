#include "weapons/cz75/game.h"

COMPONENT(cz75GameCtrl);

void cz75GameCtrl::describe() {
    HammerPistol::describe(recoilObj, barrelObj);

    keepOnPin(safetyObj);
    hammerObj->strikesWhen = isPinFree();
}
