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

    Material* const solid = solidMaterial;
    Material* const clear = transparentMaterial;
    Material* const clear2 = transparentMaterial2;
    xrayLooks = {{PYaFrameObj, {solid, clear2, clear2}},
                 {magObj, {solid, clear2, clear2}},
                 {slideObj, {solid, clear, clear2}}};
    for (Object* inner : {magLockObj->object, ejectorObj, barrelObj->object, slideStopObj->object,
                          safetyObj->object, hammerRodObj})
        xrayLooks.push_back({inner, {solid, solid, clear}});
}
