#include "weapons/pistols2/BerettaM9/game.h"

#include "core/game/tutorial_animation_controller.h"

COMPONENT(BerettaM9_GameCtrl);

using BerettaM9_TutorCtrl = TutorialAnimationController;
COMPONENT(BerettaM9_TutorCtrl);

void BerettaM9_GameCtrl::describe() {
    details = {BerettaM9FrameObj, magObj,       magLockObj,       slideObj,       barrelObj,
               slideLockObj,      recoilObj,    hammerObj,        safetyObj,      triggerObj,
               strikerObj,        extractorObj, BulletEmmiterObj, BulletFiredObj, slideStopObj};
    describeSteps();
    describeFireControl();

    slideLockObj->keeps(*slideObj);
    slideObj->sprungWhen = in(recoilObj);
    slideObj->way().also(DetailDetachable::loose, RailSlide::onRails).when(in(barrelObj));
    recoilObj->way().also(DetailDetachable::loose, SlideInsert::inside).when(in(barrelObj));

    bar(recoilObj, !off(recoilObj) && !off(slideObj));
    bar(barrelObj, !off(barrelObj) && (!off(slideObj) || !off(recoilObj)));
    bar(slideObj, [this] { return slideObj->isFireback; });
    bar(
        safetyObj, !in(slideObj) || [this] { return slideObj->isFireback; });
    bar(
        hammerObj, in(slideObj) && [this] { return slideObj->getOpenPercent() > 0.3f; });

    Material* const solid = solidMaterial;
    Material* const clear = transparentMaterial;
    Material* const clear2 = transparentMaterial2;
    xrayLooks = {{BerettaM9FrameObj, {solid, clear, clear}}, {magObj, {solid, solid, clear}},
                 {slideObj, {solid, clear2, clear}},         {barrelObj, {solid, solid, clear2}},
                 {safetyObj, {solid, solid, clear2}},        {slideStopObj, {solid, solid, clear2}}};
}

void BerettaM9_GameCtrl::describeSteps() {
    comesApart({magObj, slideObj, recoilObj, barrelObj});
    assembled.push_back(in(slideLockObj));

    detachingSteps.step("magazine out").by(off(magObj));
    detachingSteps.step("chamber cleared").by(is(BulletEmmiterObj, BulletEmmiter::emmited));
    detachingSteps.step("slide off").by(off(slideObj)).wants({any(slideLockObj)});
    detachingSteps.step("barrel out").by(off(barrelObj)).wants({off(recoilObj)});
    detachingSteps.numberClips("berettaM9_dis");

    attachingSteps.step("barrel and spring in")
        .by(in(recoilObj))
        .wants({in(barrelObj), is(BulletEmmiterObj, BulletEmmiter::emmited)});
    attachingSteps.step("slide on").by({in(slideObj), in(slideLockObj)});
    attachingSteps.step("magazine in").by(in(magObj));
    attachingSteps.numberClips("berettaM9_ass");
}

void BerettaM9_GameCtrl::describeFireControl() {
    const Condition isReady = is(safetyObj, DecockingSafety::off);
    // Until the trigger is nearly pulled a block keeps the firing pin back.
    const auto isPinFree = [this] { return triggerObj->triggeredPercent > 0.7f; };
    hammerObj->catchesWhen = [this] { return !safetyObj->isLiftingSear(); };
    hammerObj->strikesWhen = isReady && Condition(isPinFree);
    triggerObj->connectedWhen = isReady;
}

void BerettaM9_GameCtrl::StartGame(GameMode mode) {
    GameController::StartGame(mode);
    magObj->loadForGame(BulletEmmiterObj);
}
