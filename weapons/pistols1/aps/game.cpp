#include "weapons/pistols1/aps/game.h"

#include "core/game/tutorial_animation_controller.h"

COMPONENT(APSGameController);

// Parts without rules of their own.
using APS_vozvrat = BlowbackSpring;
using APS_vozvrat_spring_end = BlowbackSpringEnd;
using APS_zaderjka = BlowbackSlideStop;
using APS_podavatel = BlowbackFollower;
using APS_zashelka = BlowbackCatch;
using APS_vybrasyvatel = Extractor;
using APSTutorialAnimationController = TutorialAnimationController;
COMPONENT(APS_vozvrat);
COMPONENT(APS_vozvrat_spring_end);
COMPONENT(APS_zaderjka);
COMPONENT(APS_podavatel);
COMPONENT(APS_zashelka);
COMPONENT(APS_vybrasyvatel);
COMPONENT(APSTutorialAnimationController);

void APSGameController::describe() {
    details = {APS_rama,       objSkoba,      objPerevodchik,   objZatvor,       objVozvrat, objZaderjka,
               objMagazin,     objZashelka,   objSheptalo,      objKurok,        objSpusk,   objUdarnik,
               objRazobshitel, objZamedlitel, BulletEmmiterObj, objVybrasyvatel, objBullet};
    describeCommon("aps");
    const Condition isGuardOpen = is(objSkoba, BlowbackGuard::open);
    detachingSteps.also("slide off").wants({any(objBullet), any(objSkoba)});
    detachingSteps.also("spring off").wants({isGuardOpen});
    bar(objSpusk, isGuardOpen);

    Material* const solid = solidAPSmaterial;
    Material* const clear = transparentAPSmaterial;
    Material* const clear2 = transparentAPSmaterial2;
    xrayLooks = {{APS_rama, {solid, clear, clear}},
                 {objZatvor, {solid, clear, clear}},
                 {objZaderjka, {solid, solid, clear2}},
                 {objPerevodchik, {solid, solid, clear2}}};
}
