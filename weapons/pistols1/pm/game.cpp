#include "weapons/pistols1/pm/game.h"

COMPONENT(PMGameController);

void PMGameController::sceneStart() {
    details = {PM_rama,    objPredohr,  objZatvor,        objVozvrat,      objRukoyat,  objSkoba,
               objMagazin, objZaderjka, BulletEmmiterObj, objVybrasyvatel, objZashelka, objSheptalo,
               objKurok,   objSpusk,    objUdarnik,       objBullet};

    constexpr int any = StepTable::any;
    constexpr int magOut = PM_magazin::detached, magIn = PM_magazin::attached;
    constexpr int safe = PM_predohr::hold;
    constexpr int chambered = BulletEmmiter::zatvor, empty = BulletEmmiter::emmited;
    constexpr int open = PM_skoba::open, shut = PM_skoba::close;
    constexpr int slideOff = PM_zatvor::detached, slideOn = PM_zatvor::attached;
    constexpr int springOff = PM_vozvrat::detached, springOn = PM_vozvrat::attached;

    detach_towin_step = 5;
    detachingSteps = {{&objMagazin->state, &objBullet->FireCount, &objPredohr->state,
                       &BulletEmmiterObj->state, &objSkoba->state, &objZatvor->state, &objVozvrat->state},
                      {
                          {magOut, 0, safe, chambered, shut, slideOn, springOn},  // magazine out
                          {magOut, 0, any, empty, shut, slideOn, springOn},       // chamber cleared
                          {magOut, any, any, empty, open, slideOn, springOn},     // guard opened
                          {magOut, any, any, empty, shut, slideOff, springOn},    // slide off
                          {magOut, any, any, empty, shut, slideOff, springOff},   // spring off
                      }};
    attach_towin_step = 4;
    attachingSteps = {{&objMagazin->state, &objPredohr->state, &BulletEmmiterObj->state, &objSkoba->state,
                       &objZatvor->state, &objVozvrat->state},
                      {
                          {magOut, any, empty, any, slideOff, springOn},   // spring on
                          {magOut, any, empty, shut, slideOn, springOn},   // slide on
                          {magOut, safe, empty, shut, slideOn, springOn},  // safety on
                          {magIn, safe, empty, shut, slideOn, springOn},   // magazine in
                      }};

    Material* const solid = solidPMmaterial;
    Material* const clear = transparentPMmaterial;
    Material* const clear2 = transparentPMmaterial2;
    xrayLooks = {{PM_rama, {solid, solid, clear}},      {objZatvor, {solid, clear, clear}},
                 {objPredohr, {solid, clear2, clear2}}, {objRukoyat, {solid, clear, clear}},
                 {objZaderjka, {solid, solid, clear2}}, {objMagazin, {solid, solid, clear2}}};

    GameController::sceneStart();
}

void PMGameController::StartGame(GameMode mode) {
    GameController::StartGame(mode);
    const bool isFiring = gameMode == firing;
    const bool startsStripped = gameMode == attaching || gameMode == tutorial_attach;
    if (!isFiring && !startsStripped) BulletEmmiterObj->OnZatvor();
    objMagazin->reloadBullets(isFiring ? objMagazin->MAX_AMMO : 1);
    objMagazin->isReloadOnDetach = isFiring;
    objMagazin->reloadObject->setActive(isFiring);
}

void PMGameController::unsetTouchingLayers() {
    objVozvrat->unsetTouchingLayer(objZatvor->state != PM_zatvor::detached &&
                                   objVozvrat->state != PM_vozvrat::detached);
    objPredohr->unsetTouchingLayer(!objZatvor->onFirePosition);
    objZatvor->unsetTouchingLayer(objZatvor->isFireBack);
}

bool PMGameController::CheckAllAttached() {
    const bool isSlideOn =
        objZatvor->state == PM_zatvor::attached || objZatvor->state == PM_zatvor::attached_zaderzka;
    return isSlideOn && objSkoba->state == PM_skoba::close && objMagazin->state == PM_magazin::attached &&
           objVozvrat->state == PM_vozvrat::attached && objPredohr->state == PM_predohr::hold;
}

bool PMGameController::CheckAllDetached() {
    return objZatvor->state == PM_zatvor::detached && objMagazin->state == PM_magazin::detached &&
           objVozvrat->state == PM_vozvrat::detached && objPredohr->state != PM_predohr::hold;
}
