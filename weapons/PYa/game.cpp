#include "weapons/PYa/game.h"

COMPONENT(PYaGameCtrl);

void PYaGameCtrl::describe() {
    HammerPistol::describe(barrelObj, recoilObj);
    keepOnPin(safetyObj);
    const Condition isRaised([this] { return slideStopObj->isRaised(); }, "the slide stop is raised");
    bar(slideStopRemoverObj, !in(slideStopObj));
    // After a mere tap its lever would come along with the slide beside it.
    slideStopRemoverObj->way().also(ReleaseButton::out, ReleaseButton::pressed).when(!isRaised).pressedOn();
    // Its lever does nothing under a closed slide; a finger there is meant for the axle.
    slideStopRemoverObj->isCaught =
        in(slideStopObj) && !isRaised &&
        !Condition([this] { return slideObj->isBehindSlideStop(); }, "the slide is behind the slide stop");
}
