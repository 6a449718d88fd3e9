#include "weapons/pistols1/apb/game.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/aps/feed.h"

COMPONENT(APBGameController);
COMPONENT(APB_zatvor);
COMPONENT(APB_vozvrat);

// Parts without rules of their own.
using APB_magazin = APS_magazin;
using APB_perevodchik = APS_perevodchik;
using APB_skoba = APS_skoba;
COMPONENT(APB_magazin);
COMPONENT(APB_perevodchik);
COMPONENT(APB_skoba);

void APBGameController::sceneStart() {
    details = {objTrubka, objPriklad, objGlushak};
    xrayLooks = {{objTrubka, {solidAPSmaterial, solidAPSmaterial, transparentAPSmaterial}},
                 {objGlushak, {solidAPBMagmaterial, transparentAPBMagmaterial, transparentAPBMagmaterial}}};
    APSGameController::sceneStart();
}

void APBGameController::setSteps() {
    constexpr int any = StepTable::any;
    constexpr int magOut = APB_magazin::detached, magIn = APB_magazin::attached;
    constexpr int safe = APB_perevodchik::hold;
    constexpr int chambered = BulletEmmiter::zatvor, empty = BulletEmmiter::emmited;
    constexpr int open = APB_skoba::open, shut = APB_skoba::close;
    constexpr int slideOff = APB_zatvor::detached, slideOn = APB_zatvor::attached;
    constexpr int springOff = APB_vozvrat::detached, springOn = APB_vozvrat::attached;
    constexpr int tubeOff = APB_trubka::detached, tubeOn = APB_trubka::attached;
    constexpr int stockOff = APB_priklad::detached, stockOn = APB_priklad::attached;
    constexpr int quietOff = APB_glushak::off, quietOn = APB_glushak::on;

    steps = {.slideOff = 5, .springOff = 6, .springOn = 2, .slideOn = 3, .safetyOn = 4};
    detach_towin_step = 7;
    detachingSteps = {
        {&objMagazin->state, &objBullet->FireCount, &objPerevodchik->state, &BulletEmmiterObj->state,
         &objGlushak->fit, &objPriklad->state, &objSkoba->state, &objZatvor->state, &objVozvrat->state,
         &objTrubka->state},
        {
            {magOut, 0, safe, chambered, quietOn, stockOn, shut, slideOn, springOn, tubeOn},  // magazine out
            {magOut, 0, any, empty, quietOn, stockOn, shut, slideOn, springOn, tubeOn},     // chamber cleared
            {magOut, any, any, empty, quietOff, stockOn, any, slideOn, springOn, tubeOn},   // silencer off
            {magOut, any, any, empty, quietOff, stockOff, any, slideOn, springOn, tubeOn},  // stock off
            {magOut, any, any, empty, quietOff, stockOff, any, slideOff, springOn, tubeOn},     // slide off
            {magOut, any, any, empty, quietOff, stockOff, open, slideOff, springOff, tubeOn},   // spring off
            {magOut, any, any, empty, quietOff, stockOff, open, slideOff, springOff, tubeOff},  // tube off
        }};
    attach_towin_step = 7;
    attachingSteps = {
        {&objSkoba->state, &objPerevodchik->state, &objMagazin->state, &objGlushak->fit, &objPriklad->state,
         &objZatvor->state, &objVozvrat->state, &objTrubka->state, &BulletEmmiterObj->state},
        {
            {any, any, magOut, quietOff, stockOff, slideOff, springOff, tubeOn, empty},  // tube on
            {any, any, magOut, quietOff, stockOff, slideOff, springOn, tubeOn, empty},   // spring on
            {shut, any, magOut, quietOff, stockOff, slideOn, springOn, tubeOn, empty},   // slide on
            {shut, safe, magOut, quietOff, stockOff, slideOn, springOn, tubeOn, empty},  // safety on
            {shut, safe, magOut, quietOff, stockOn, slideOn, springOn, tubeOn, empty},   // stock on
            {shut, safe, magOut, quietOn, stockOn, slideOn, springOn, tubeOn, empty},    // silencer on
            {shut, safe, magIn, quietOn, stockOn, slideOn, springOn, tubeOn, empty},     // magazine in
        }};
}

void APBGameController::unsetTouchingLayers() {
    APSGameController::unsetTouchingLayers();
    const bool isUnderSpring =
        objVozvrat->state != APB_vozvrat::detached || objZatvor->state != APB_zatvor::detached;
    objTrubka->unsetTouchingLayer(isUnderSpring && objTrubka->state != APB_trubka::detached);
}

bool APBGameController::CheckAllAttached() {
    return APSGameController::CheckAllAttached() && objTrubka->state == APB_trubka::attached &&
           objGlushak->fit == APB_glushak::on && objPriklad->state == APB_priklad::attached;
}

bool APBGameController::CheckAllDetached() {
    return APSGameController::CheckAllDetached() && objTrubka->state == APB_trubka::detached &&
           objGlushak->fit == APB_glushak::off && objPriklad->state == APB_priklad::detached;
}

void APB_zatvor::onUpdate() {
    const Object* end =
        weapon().objGlushak->isOnBarrel() ? weapon().objGlushak->ZatvorStoporPoint : WithSpringDetachPoint;
    preDetachedBounds->child(0)->setPosition(end->position());
    APS_zatvor::onUpdate();
}
