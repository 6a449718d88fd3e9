#include "weapons/pistols1/pm/game.h"

#include "weapons/pistols1/pm/firing_group.h"
#include "weapons/pistols1/pm/slide.h"

COMPONENT(PMGameController);

// Parts without rules of their own.
using PM_vozvrat = BlowbackSpring;
using PM_vozvrat_spring_end = BlowbackSpringEnd;
using PM_zaderjka = BlowbackSlideStop;
using PM_magazin = BlowbackMagazine;
using PM_podavatel = BlowbackFollower;
using PM_zashelka = BlowbackCatch;
using PM_BulletEmmiter = BlowbackEmmiter;
using PM_vybrasyvatel = Extractor;
using PM_udarnik = BlowbackPin;
COMPONENT(PM_vozvrat);
COMPONENT(PM_vozvrat_spring_end);
COMPONENT(PM_zaderjka);
COMPONENT(PM_magazin);
COMPONENT(PM_podavatel);
COMPONENT(PM_zashelka);
COMPONENT(PM_BulletEmmiter);
COMPONENT(PM_vybrasyvatel);
COMPONENT(PM_udarnik);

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

    steps = {.slideOff = 4, .springOff = 5, .springOn = 1, .slideOn = 2, .safetyOn = 3};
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
