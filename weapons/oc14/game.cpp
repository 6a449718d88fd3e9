#include "weapons/oc14/game.h"

#include <algorithm>

#include "engine/scene/scene.h"

COMPONENT(oc14GameCtrl);

COMPONENT(oc14SearFront);
COMPONENT(oc14BulletEmmiter);

void oc14SearFront::afterOnUpdate() {
    constexpr float kSpeed = 180;
    const float byLauncher = in(launcher)() ? launcherTrigger->getRodPercent() : 0;
    const float byGrip = in(pistolGrip)() ? gripTrigger->triggeredPercent : 0;
    const float drawn = glm::mix(toAngle.y, fromAngle.y, std::max(byLauncher, byGrip));
    // The hammer pushes it aside too. It is drawn at once, and follows back by its spring.
    const Vec3 target(toAngle.x, std::min(drawn, restAngle().y), toAngle.z);
    if (target.y < object->localEuler().y) {
        object->setLocalEuler(target);
    } else {
        SpringRotate(kSpeed * kFrameTime, target);
    }
    triggeredPercent = getFromToAnglePercentRotation(1, toAngle, fromAngle);
}

void oc14BulletEmmiter::Fire() {
    size_t end = 0;
    while (end < muzzleDevices.size() && !muzzleDevices[end]->isOn())
        ++end;
    muzzle->setPosition(flamePos[end]->position());
    const bool isSilenced = end < muzzleDevices.size() && muzzleDevices[end]->isSilencer;
    FeedingEmmiter::Fire();
    // Also by one that hangs half unscrewed, and is thrown off by that shot.
    if (isSilenced) BulletFiredObj->FlameEmmiterObj->flashType = FlameEmmiter::Silencer;
}

void oc14GameCtrl::describe() {
    describeSteps();
    describeAction();
    describeFrontEnds();
    describeTouch();
}

void oc14GameCtrl::describeSteps() {
    comesApart({magObj, coverObj, recoilObj, slideObj, boltObj, gasTubeObj, handGuardObj});
    assembled.push_back(in(stockObj));
    assembled.push_back((in(gp25Obj) && in(gp25MuzzleObj)) ||
                        (in(gripObj) && (in(gripFrontObj) || (in(silencerObj) && in(opticsObj)))));
    stripped.push_back(is(stockObj, LockLever::open));
    for (const DetailController* part : std::initializer_list<const DetailController*>{
             gp25Obj, gp25MuzzleObj, gripObj, gripFrontObj, silencerObj, opticsObj})
        stripped.push_back(off(part));

    detachingSteps.step("magazine and grenade out")
        .by({off(magObj), off(VOG25Obj)})
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor), in(gp25Obj), in(gp25MuzzleObj)});
    detachingSteps.step("chamber cleared").by(is(hammerObj, SearedHammer::free)).wants({isChamberEmpty});
    detachingSteps.step("spring out")
        .by(off(recoilObj))
        .wants({is(stockObj, LockLever::open), off(coverObj), any(hammerObj)});
    detachingSteps.step("carrier and bolt out").by(off(boltObj)).wants({off(slideObj)});
    detachingSteps.step("gas tube off").by(off(gasTubeObj));
    detachingSteps.step("launcher and handguard off")
        .by({off(handGuardObj), off(gp25MuzzleObj)})
        .wants({off(gp25Obj)});

    attachingSteps.step("handguard and launcher on")
        .by({in(gp25Obj), in(handGuardObj)})
        .wants({isUnfired, isChamberEmpty, in(gp25MuzzleObj)});
    attachingSteps.step("gas tube on").by(in(gasTubeObj));
    attachingSteps.step("carrier and bolt in").by({in(slideObj), in(boltObj)});
    attachingSteps.step("spring in, receiver shut").by({in(stockObj), in(coverObj)}).wants({in(recoilObj)});
    attachingSteps.step("on safe")
        .by(is(selectorObj, FireSelector::safe))
        .wants({is(hammerObj, SearedHammer::free)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void oc14GameCtrl::describeAction() {
    selectorObj->stopAt(selectorObj->autoAngle, slideObj->drawnBack());
    BulletEmmiterObj->feedsWhen = hammerObj->strikesWhen = in(boltObj);

    // What comes out of the receiver passes where the butt plate stands. That also shuts under the raised
    // cover, which then stays up.
    static constexpr float kOverPlate = 0.8f;  // of the cover's turn
    const Condition isStockOpen = is(stockObj, LockLever::open);
    const Condition isCoverLow(
        [this] {
            return coverObj->AttachedPhase == ReceiverCover::lifted &&
                   coverObj->way().progress() > kOverPlate;
        },
        "the cover is in its way");
    coverObj->way().also(ReceiverCover::closed, ReceiverCover::lifted).when(isStockOpen);
    coverObj->way().also(ReceiverCover::lifted, ReceiverCover::closed).when(isStockOpen);
    coverObj->way().also(ReceiverCover::lifted).rearStop(kOverPlate, !isStockOpen);
    stockObj->stopAt(stockObj->toAngle, isCoverLow ||
                                            is(slideObj, {LiftedCarrier::lifted, LiftedCarrier::comingOut}) ||
                                            is(recoilObj, RecoilRod::comingOut));
    recoilObj->way().also(RecoilRod::seated, RecoilRod::lifted).when(isStockOpen);
    recoilObj->goesOn().when(isStockOpen);
    slideObj->way().also(LiftedCarrier::inside, LiftedCarrier::lifted).when(isStockOpen);
    slideObj->goesOn().when(isStockOpen);
    gasTubeObj->way().also(GasTube::lifted, GasTube::comingOff).when(isStockOpen);
}

void oc14GameCtrl::describeFrontEnds() {
    // Of the three one goes on the muzzle.
    const std::vector<MuzzleDevice*> devices = {gp25MuzzleObj, gripFrontObj, silencerObj};
    Condition isMuzzleBare;
    for (MuzzleDevice* device : devices) {
        for (const MuzzleDevice* other : devices) {
            if (other != device) device->goesOn().when(off(other));
        }
        isMuzzleBare = isMuzzleBare && !is(device, MuzzleDevice::onThread);
    }
    // They hold the grip, and the launcher hangs on its own.
    const Condition isGuardStill = in(handGuardObj) || off(handGuardObj);
    gripObj->goesOn().when(isMuzzleBare && isGuardStill && off(gp25Obj));
    bar(gripObj, !off(gripObj) && !isMuzzleBare);
    gp25Obj->goesOn().when(in(gp25MuzzleObj) && !held(gp25MuzzleObj) && isGuardStill && off(gripObj));
    const Condition isFrontFree = off(gp25Obj) && off(gripObj);
    handGuardObj->goesOn().when(isFrontFree);
    bar(handGuardObj, !off(handGuardObj) && !isFrontFree);

    // The sight looks past the muzzle device that goes with the launcher.
    const Condition canStandUp = off(opticsObj) && in(gp25MuzzleObj);
    gp25SightsObj->way()
        .go(LockLever::open, LockLever::locked)
        .anyPush()
        .when(!canStandUp)
        .letGo()
        .sound(gp25SightsObj->soundToggle);
    bar(gp25SightsObj, in(gp25SightsObj) && !canStandUp);
}

void oc14GameCtrl::describeTouch() {
    const Condition isCarrierBack = slideObj->drawnBack();
    const Condition isCarrierLifted = is(slideObj, {LiftedCarrier::lifted, LiftedCarrier::comingOut});
    bar(recoilObj, !off(recoilObj) && (in(coverObj) || held(coverObj) || isCarrierBack));
    bar(coverObj, (in(coverObj) && isCarrierBack) || isCarrierLifted);
    bar(gp25MuzzleObj, !off(gp25MuzzleObj) && !off(gp25Obj));
    for (MuzzleDevice* device : {gp25MuzzleObj, gripFrontObj, silencerObj})
        bar(device, {[device] { return device->isFlying(); }, "it flies"});

    const Condition isForLauncher = is(gp25SelectorObj, oc14GP25Selector::launcher);
    VOG25Obj->isTriggersOwn = isForLauncher;
    bar(gp25Obj, in(gp25Obj) || Condition([this] { return VOG25Obj->isFlying(); }, "it flies"));
    bar(gp25LockObj, !in(gp25Obj));
    bar(triggerGripObj, !in(gripObj) || held(selectorObj));
    bar(triggerGP25Obj, !in(gp25Obj) || (held(selectorObj) && !isForLauncher) || held(gp25SelectorObj));
    bar(selectorObj, held(triggerGripObj) || held(triggerGP25Obj));
    bar(gp25SelectorObj, !in(gp25Obj) || !isFiringGame);
    bar(gp25SelectorObj, held(triggerGP25Obj) || !is(gp25HammerObj, oc14GP25Hammer::led));
    bar(GP25RemoverObj, !in(gp25Obj) && !in(VOG25Obj));
    bar(GP25RemoverObj, off(VOG25Obj) && !isFiringGame);  // who pulls there then means the launcher
}
