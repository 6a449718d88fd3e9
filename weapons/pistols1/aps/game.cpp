#include "weapons/pistols1/aps/game.h"

#include "core/game/tutorial_animation_controller.h"

COMPONENT(APSGameController);

// Parts without rules of their own.

void APSGameController::describe() {
    details = {APS_rama,       objSkoba,      objPerevodchik,   objZatvor,       objVozvrat, objZaderjka,
               objMagazin,     objZashelka,   objSheptalo,      objKurok,        objSpusk,   objUdarnik,
               objRazobshitel, objZamedlitel, BulletEmmiterObj, objVybrasyvatel, objBullet};
    describeCommon("aps");
    const Condition isGuardOpen = is(objSkoba, BlowbackGuard::open);
    detachingSteps.also("slide off").wants({any(objBullet), any(objSkoba)});
    detachingSteps.also("spring off").wants({isGuardOpen});
    bar(objSpusk, isGuardOpen);
}
