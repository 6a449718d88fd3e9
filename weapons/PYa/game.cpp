#include "weapons/PYa/game.h"

COMPONENT(PYaGameCtrl);

void PYaGameCtrl::describe() {
    HammerPistol::describe(barrelObj, recoilObj);
    keepOnPin(safetyObj);
    bar(
        slideStopRemoverObj, !in(slideStopObj) || [this] { return slideStopObj->isRaised(); });
    // Its lever does nothing under a closed slide; a finger there is meant for the axle.
    slideStopRemoverObj->isCaught =
        in(slideStopObj) && [this] { return !slideStopObj->isRaised() && !slideObj->isBehindSlideStop(); };
}
