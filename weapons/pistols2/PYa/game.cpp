#include "weapons/pistols2/PYa/game.h"

#include "core/game/tutorial_animation_controller.h"

COMPONENT(PYaGameCtrl);

void PYaGameCtrl::describe() {
    details = {PYaFrameObj, magLockObj, safetyObj};
    HammerPistol::describe(barrelObj, recoilObj);
    details.push_back(slideStopRemoverObj);
    keepOnPin(safetyObj);
    bar(
        slideStopRemoverObj, !in(slideStopObj) || [this] { return slideStopObj->isRaised(); });
    // Its lever does nothing under a closed slide; a finger there is meant for the axle.
    slideStopRemoverObj->isCaught =
        in(slideStopObj) && [this] { return !slideStopObj->isRaised() && !slideObj->isBehindSlideStop(); };
    detachingSteps.numberClips("PYa_dis");
    attachingSteps.numberClips("PYa_ass");
}
