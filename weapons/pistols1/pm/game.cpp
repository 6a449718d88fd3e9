#include "weapons/pistols1/pm/game.h"

#include "core/game/tutorial_animation_controller.h"
#include "weapons/pistols1/pm/firing_group.h"
#include "weapons/pistols1/pm/slide.h"

COMPONENT(PMGameController);

// Parts without rules of their own.

void PMGameController::describe() {
    details = {PM_rama,    objPredohr,  objZatvor,        objVozvrat,      objRukoyat,  objSkoba,
               objMagazin, objZaderjka, BulletEmmiterObj, objVybrasyvatel, objZashelka, objSheptalo,
               objKurok,   objSpusk,    objUdarnik,       objBullet};
    describeCommon("pm");
    const Condition isGuardShut = is(objSkoba, PM_skoba::close);
    detachingSteps.before("slide off", "guard opened")
        .clip("pm_disSkoba")
        .by(!isGuardShut)
        .wants({any(objBullet)});
    detachingSteps.also("slide off").by({off(objZatvor), isGuardShut});
}
