#include "weapons/pistols1/aps/game.h"

COMPONENT(APSGameController);

// Parts without rules of their own.
using APS_vozvrat = BlowbackSpring;
using APS_vozvrat_spring_end = BlowbackSpringEnd;
using APS_zaderjka = BlowbackSlideStop;
using APS_podavatel = BlowbackFollower;
using APS_zashelka = BlowbackCatch;
using APS_vybrasyvatel = Extractor;
COMPONENT(APS_vozvrat);
COMPONENT(APS_vozvrat_spring_end);
COMPONENT(APS_zaderjka);
COMPONENT(APS_podavatel);
COMPONENT(APS_zashelka);
COMPONENT(APS_vybrasyvatel);

void APSGameController::sceneStart() {
    details.insert(details.end(),
                   {APS_rama, objSkoba, objPerevodchik, objZatvor, objVozvrat, objZaderjka, objMagazin,
                    objZashelka, objSheptalo, objKurok, objSpusk, objUdarnik, objRazobshitel, objZamedlitel,
                    BulletEmmiterObj, objVybrasyvatel, objBullet});
    setSteps();

    Material* const solid = solidAPSmaterial;
    Material* const clear = transparentAPSmaterial;
    Material* const clear2 = transparentAPSmaterial2;
    xrayLooks.insert(xrayLooks.end(), {{APS_rama, {solid, clear, clear}},
                                       {objZatvor, {solid, clear, clear}},
                                       {objZaderjka, {solid, solid, clear2}},
                                       {objPerevodchik, {solid, solid, clear2}}});
    GameController::sceneStart();
}

void APSGameController::setSteps() {
    constexpr int any = StepTable::any;
    constexpr int magOut = BlowbackMagazine::detached, magIn = BlowbackMagazine::attached;
    constexpr int safe = APS_perevodchik::hold;
    constexpr int chambered = BulletEmmiter::zatvor, empty = BulletEmmiter::emmited;
    constexpr int open = BlowbackGuard::open, shut = BlowbackGuard::close;
    constexpr int slideOff = BlowbackSlide::detached, slideOn = BlowbackSlide::attached;
    constexpr int springOff = BlowbackSpring::detached, springOn = BlowbackSpring::attached;

    steps = {.slideOff = 3, .springOff = 4, .springOn = 1, .slideOn = 2, .safetyOn = 3};
    detach_towin_step = 4;
    detachingSteps = {{&objMagazin->state, &objBullet->FireCount, &objPerevodchik->state,
                       &BulletEmmiterObj->state, &objSkoba->state, &objZatvor->state, &objVozvrat->state},
                      {
                          {magOut, 0, safe, chambered, shut, slideOn, springOn},  // magazine out
                          {magOut, 0, any, empty, shut, slideOn, springOn},       // chamber cleared
                          {magOut, any, any, empty, any, slideOff, springOn},     // slide off
                          {magOut, any, any, empty, open, slideOff, springOff},   // spring off
                      }};
    attach_towin_step = 4;
    attachingSteps = {{&objSkoba->state, &objPerevodchik->state, &objMagazin->state, &objZatvor->state,
                       &objVozvrat->state, &BulletEmmiterObj->state},
                      {
                          {any, any, magOut, slideOff, springOn, empty},   // spring on
                          {shut, any, magOut, slideOn, springOn, empty},   // slide on
                          {shut, safe, magOut, slideOn, springOn, empty},  // safety on
                          {shut, safe, magIn, slideOn, springOn, empty},   // magazine in
                      }};
}

void APSGameController::unsetTouchingLayers() {
    BlowbackGame::unsetTouchingLayers();
    objSpusk->unsetTouchingLayer(objSkoba->state == BlowbackGuard::open);
}
