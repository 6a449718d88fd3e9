/*
 * Sets up the CZ 75 on top of HammerPistol::describe(): its details, firing pin block, clips and
 * see-through looks.
 */
#include "weapons/pistols2/cz75/game.h"

#include "core/game/tutorial_animation_controller.h"

COMPONENT(cz75GameCtrl);

void cz75GameCtrl::describe() {
    // This assignment replaces the whole list, so it has to stand before anything that adds to it.
    details = {cz75FrameObj, magLockObj, safetyObj};
    HammerPistol::describe(recoilObj, barrelObj);

    keepOnPin(safetyObj);
    // Until the trigger is nearly pulled a block keeps the firing pin back.
    hammerObj->strikesWhen = [this] { return triggerObj->triggeredPercent > 0.7f; };
    detachingSteps.numberClips("cz75_dis");
    attachingSteps.numberClips("cz75_ass");

    Material* const solid = solidMaterial;
    Material* const clear = transparentMaterial;
    Material* const clear2 = transparentMaterial2;
    // Each part lists three looks; the first is solid for every part.
    xrayLooks = {{cz75FrameObj, {solid, clear2, clear2}}, {ejectorObj, {solid, solid, clear2}},
                 {magObj, {solid, clear2, clear2}},       {slideObj, {solid, clear, clear2}},
                 {barrelObj, {solid, solid, clear}},      {safetyObj, {solid, clear, clear2}}};
}
