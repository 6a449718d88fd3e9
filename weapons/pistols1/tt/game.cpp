#include "weapons/pistols1/tt/game.h"

COMPONENT(ttGameCtrl);

void ttGameCtrl::sceneStart() {
    details = {TT_frame,        hammerObj,       triggerObj,      searObj,          magazineObj,
               magazineLockObj, slideObj,        barrelObj,       slideStopObj,     slideStopSpringObj,
               recoilGuideObj,  recoilSpringObj, bushingObj,      BulletEmmiterObj, firePinObj,
               extractorObj,    bulletFiredObj,  disconnectorObj, housingObj};

    constexpr int any = StepTable::any;
    constexpr int magOut = ttMagazine::detached, magIn = ttMagazine::attached;
    constexpr int empty = BulletEmmiter::emmited;
    constexpr int shut = ttSlideStopSpring::closed;
    constexpr int stopOut = ttSlideStop::detached;
    constexpr int stopIn = StepTable::either(ttSlideStop::pushed_by_mag, ttSlideStop::not_pushed_by_mag);
    constexpr int slideOff = ttSlide::detached, slideOn = StepTable::allBut(ttSlide::detached);
    constexpr int guideOff = ttRecoilGuide::detached, guideOn = ttRecoilGuide::attached_on_slide;
    constexpr int ringOff = ttBushing::detached, ringOn = ttBushing::attached;
    constexpr int barrelOff = ttBarrel::detached, seated = ttBarrel::attached_unmove;
    constexpr int linked = ttBarrel::attached_move, barrelOn = StepTable::either(seated, linked);
    constexpr int unitOff = ttHousing::detached, unitOn = ttHousing::attached;

    detach_towin_step = 8;
    detachingSteps = {
        {&magazineObj->state, &bulletFiredObj->FireCount, &BulletEmmiterObj->state,
         &slideStopSpringObj->state, &slideStopObj->state, &slideObj->state, &recoilGuideObj->AttachedPhase,
         &bushingObj->AttachedPhase, &barrelObj->AttachedPhase, &housingObj->state},
        {
            {magOut, 0, any, shut, stopIn, slideOn, guideOn, ringOn, linked, unitOn},     // magazine out
            {magOut, 0, empty, shut, stopIn, slideOn, guideOn, ringOn, linked, unitOn},   // chamber cleared
            {magOut, any, empty, any, stopOut, slideOn, guideOn, any, linked, unitOn},    // slide stop out
            {magOut, any, empty, any, stopOut, slideOff, guideOn, any, seated, unitOn},   // slide off
            {magOut, any, empty, any, stopOut, slideOff, guideOff, any, seated, unitOn},  // spring out
            {magOut, any, empty, any, stopOut, slideOff, guideOff, ringOff, seated, unitOn},  // bushing off
            {magOut, any, empty, any, stopOut, slideOff, guideOff, ringOff, barrelOff, unitOn},   // barrel
            {magOut, any, empty, any, stopOut, slideOff, guideOff, ringOff, barrelOff, unitOff},  // housing
        }};
    attach_towin_step = 7;
    attachingSteps = {
        {&BulletEmmiterObj->state, &slideStopSpringObj->state, &slideStopObj->state, &slideObj->state,
         &recoilGuideObj->AttachedPhase, &bushingObj->AttachedPhase, &barrelObj->AttachedPhase,
         &housingObj->state, &magazineObj->state},
        {
            {empty, any, stopOut, slideOff, guideOff, ringOff, barrelOff, unitOn, magOut},  // housing in
            {empty, any, stopOut, slideOff, guideOff, ringOff, seated, unitOn, magOut},     // barrel in
            {empty, any, stopOut, slideOff, guideOff, ringOn, seated, unitOn, magOut},      // bushing on
            {empty, any, stopOut, slideOff, guideOn, ringOn, seated, unitOn, magOut},       // spring in
            {empty, any, stopOut, slideOn, guideOn, ringOn, barrelOn, unitOn, magOut},      // slide on
            {empty, shut, stopIn, slideOn, guideOn, ringOn, barrelOn, unitOn, magOut},      // slide stop in
            {empty, shut, stopIn, slideOn, guideOn, ringOn, barrelOn, unitOn, magIn},       // magazine in
        }};

    Material* const solid = solidMaterial;
    Material* const clear = transparentMaterial;
    Material* const clear2 = transparentMaterial2;
    xrayLooks = {{TT_frame, {solid, clear, clear}},      {slideObj, {solid, clear, clear}},
                 {barrelObj, {solid, solid, clear2}},    {barrelObj->BarrelLinkObj, {solid, solid, clear2}},
                 {slideStopObj, {solid, solid, clear2}}, {magazineObj, {solid, solid, clear}},
                 {housingObj, {solid, solid, clear2}}};

    GameController::sceneStart();
}

void ttGameCtrl::StartGame(GameMode mode) {
    GameController::StartGame(mode);
    magazineObj->loadForGame(*BulletEmmiterObj);
    magazineObj->followerObj->Reload(magazineObj->ammo_size);
}

void ttGameCtrl::unsetTouchingLayers() {
    const bool isSlideOff = slideObj->state == ttSlide::detached;
    const bool isBarrelFree = isSlideOff && slideStopObj->state == ttSlideStop::detached &&
                              bushingObj->AttachedPhase == ttBushing::detached &&
                              recoilGuideObj->AttachedPhase == ttRecoilGuide::detached;
    barrelObj->unsetTouchingLayer(barrelObj->AttachedPhase != ttBarrel::detached && !isBarrelFree);
    bushingObj->unsetTouchingLayer(
        bushingObj->AttachedPhase != ttBushing::detached &&
        (slideObj->state == ttSlide::attached_without_barrel || slideObj->state == ttSlide::attached_stoper));
    recoilGuideObj->unsetTouchingLayer(recoilGuideObj->AttachedPhase != ttRecoilGuide::detached &&
                                       !isSlideOff);
    hammerObj->unsetTouchingLayer(housingObj->state != ttHousing::attached);
    housingObj->unsetTouchingLayer(housingObj->state != ttHousing::detached && !isSlideOff);
    slideObj->unsetTouchingLayer(slideObj->isFireBack);
}

bool ttGameCtrl::CheckAllAttached() {
    return magazineObj->state == ttMagazine::attached &&
           slideStopSpringObj->state == ttSlideStopSpring::closed && slideStopObj->isSeated() &&
           slideObj->isOnRails() && bushingObj->AttachedPhase == ttBushing::attached &&
           recoilGuideObj->AttachedPhase == ttRecoilGuide::attached_on_slide &&
           barrelObj->AttachedPhase == ttBarrel::attached_move && housingObj->state == ttHousing::attached;
}

bool ttGameCtrl::CheckAllDetached() {
    return magazineObj->state == ttMagazine::detached && slideStopObj->state == ttSlideStop::detached &&
           slideObj->state == ttSlide::detached && bushingObj->AttachedPhase == ttBushing::detached &&
           recoilGuideObj->AttachedPhase == ttRecoilGuide::detached &&
           barrelObj->AttachedPhase == ttBarrel::detached && housingObj->state == ttHousing::detached;
}
