/*
 * Sets up the hammer-pistol rules with the barrel coming out before the spring, and bars the
 * button on the axle while the slide stop is out or raised.
 */
#include "weapons/PYa/game.h"

COMPONENT(PYaGameCtrl);

void PYaGameCtrl::describe() {
    HammerPistol::describe(barrelObj, recoilObj);
    keepOnPin(safetyObj);
    const Condition isRaised([this] { return slideStopObj->isRaised(); }, "the slide stop is raised");
    bar(slideStopRemoverObj, !in(slideStopObj) || isRaised);
}
