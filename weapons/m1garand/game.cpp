#include "weapons/m1garand/game.h"

COMPONENT(M1GarandGameCtrl);

void M1GarandGameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeAction();
    describeOrder();
}

void M1GarandGameCtrl::describeSteps() {
    comesApart({triggerHousingObj, lowerObj, recoilGuideObj, followerArmPinObj, operatingRodCatchObj,
                followerArmObj, bulletGuideObj, followerObj, operatingRodObj, boltObj, gazTubeScrewObj,
                gazTubeLockObj, gazTubeObj});
    assembled.push_back(in(triggerGuardObj));

    detachingSteps.step("chamber cleared")
        .clip("garandDisCheck")
        .by(isChamberEmpty)
        .wants({isUnfired, any(triggerGuardObj)});
    detachingSteps.step("trigger housing out")
        .clip("garandDisHousing")
        .by(off(triggerHousingObj))
        .wants({any(BulletFiredObj)});
    detachingSteps.step("stock off").clip("garandDisLower").by(off(lowerObj));
    detachingSteps.step("recoil spring out").clip("garandDisRecoil").by(off(recoilGuideObj));
    detachingSteps.step("follower out")
        .clip("garandDisFollower")
        .by({off(bulletGuideObj), off(followerObj)})
        .wants(
            {off(followerArmPinObj), off(operatingRodCatchObj), off(followerArmObj), any(operatingRodObj)});
    detachingSteps.step("operating rod and bolt out")
        .clip("garandDisBolt")
        .by(off(boltObj))
        .wants({off(operatingRodObj)});
    detachingSteps.step("gas cylinder off")
        .clip("garandDisGas")
        .by(off(gazTubeObj))
        .wants({off(gazTubeScrewObj), off(gazTubeLockObj)});

    attachingSteps.step("gas cylinder on")
        .clip("garandAssGas")
        .by(in(gazTubeScrewObj))
        .wants({in(gazTubeLockObj), in(gazTubeObj), any(boltObj), any(followerArmObj), any(bulletGuideObj),
                any(followerObj)});
    attachingSteps.step("bolt and operating rod in")
        .clip("garandAssBolt")
        .by(in(operatingRodObj))
        .wants({in(boltObj)});
    attachingSteps.step("follower pinned")
        .clip("garandAssFollower")
        .by(in(followerArmPinObj))
        .wants({in(operatingRodCatchObj), in(followerArmObj), in(bulletGuideObj), in(followerObj)});
    attachingSteps.step("recoil spring in").clip("garandAssRecoil").by(in(recoilGuideObj));
    attachingSteps.step("stock on").clip("garandAssLower").by(in(lowerObj));
    attachingSteps.step("trigger housing locked")
        .clip("garandAssHousing")
        .by(in(triggerGuardObj))
        .wants({in(triggerHousingObj)});
}

void M1GarandGameCtrl::describeTouch() {
    const Condition isGuardOpen = !in(triggerGuardObj);
    const Condition isFireback = operatingRodObj->drivenBack();
    bar(lowerObj, !off(lowerObj) && !off(triggerHousingObj));
    bar(triggerHousingObj, in(triggerHousingObj) && (!isGuardOpen || !off(ammoClipObj)));
    bar(gazTubeLockObj, !off(gazTubeLockObj) && !off(gazTubeScrewObj));
    bar(gazTubeObj, !off(gazTubeObj) && !off(gazTubeLockObj));
    bar(triggerObj, isGuardOpen);
    bar(safetyObj, isGuardOpen);
    bar(recoilGuideObj, !off(recoilGuideObj) && (!off(triggerHousingObj) || !off(lowerObj)));
    bar(boltObj, !off(boltObj) && in(operatingRodObj));
    bar(followerArmPinObj, !off(followerArmPinObj) && !off(recoilGuideObj));
    bar(operatingRodCatchObj, !off(operatingRodCatchObj) && !off(followerArmPinObj));
    bar(followerArmObj, !off(followerArmObj) && !off(operatingRodCatchObj));
    bar(followerObj, !off(followerObj) && !off(followerArmObj));
    bar(bulletGuideObj, !off(bulletGuideObj) && !off(followerArmObj));
    const Condition isClipOfUse([this] { return !ammoClipObj->isFlying() && ammoClipObj->isFull(); },
                                "the clip must be full");
    bar(ammoClipObj, in(ammoClipObj) || !isClipOfUse);
    bar(operatingRodObj, !off(operatingRodObj) && isFireback);
}

void M1GarandGameCtrl::describeAction() {
    // An empty clip, or none, lets the follower up, and with it the catch.
    const Condition isFollowerUp([this] { return !ammoClipObj->isInPlace() || ammoClipObj->isEmpty(); },
                                 "no cartridge presses the follower down");
    operatingRodObj->caughtWhen = in(recoilGuideObj) && in(operatingRodCatchObj) && isFollowerUp;
    operatingRodObj->clipPassesWhen = is(ammoClipObj, m1garandClip::passing);
    operatingRodObj->isCleared = isChamberEmpty;
    operatingRodObj->sprungWhen = in(recoilGuideObj);
    operatingRodObj->gas = [this] { return gazTubeScrewObj->isOff() ? 0.0f : 1.0f; };
    hammerObj->strikesWhen = in(boltObj);
    // The recoil spring lifts all cartridges but the first. That one stays before the bolt once it is there.
    BulletEmmiterObj->feedsWhen =
        in(boltObj) && (in(recoilGuideObj) || is(BulletEmmiterObj, BulletEmmiter::magazin) ||
                        [this] { return ammoClipObj->isFull(); });

    triggerObj->safeWhen = is(safetyObj, SafetyLever::on);
    safetyObj->way().also(SafetyLever::off, SafetyLever::on).when(!is(hammerObj, SearedHammer::free));
    hammerObj->isExposed = !in(triggerHousingObj);
    hammerObj->heldUp = [this] {
        constexpr float kBeyondNotch = 2;
        const float cocked = hammerObj->onTriggerAngle.y + kBeyondNotch;
        return glm::mix(hammerObj->fromAngle.y, cocked, triggerGuardObj->travelled());
    };
}

void M1GarandGameCtrl::describeOrder() {
    const Condition isRodHome(
        [this] { return operatingRodObj->isInside() && operatingRodObj->isOnFirePosition(); },
        "the operating rod must be forward");
    const Condition isBoltBack([this] { return boltObj->isBack(); }, "the bolt must be drawn back");
    const Condition isClear = off(triggerHousingObj) && off(lowerObj);

    triggerGuardObj->freesHousing = off(ammoClipObj);
    triggerHousingObj->way()
        .also(LatchedPart::latched, LatchedPart::unlatched)
        .when(!in(triggerGuardObj) && off(ammoClipObj));
    triggerHousingObj->goesOn().when(in(lowerObj));
    constexpr float kSwingsShut = 60;
    lowerObj->way().also(HingedPart::closed, HingedPart::lifted).when(off(triggerHousingObj));
    lowerObj->way().also(HingedPart::lifted).spring(Spring::turnTo(lowerObj->toAngle, kSwingsShut));
    lowerObj->goesOn().when(in(followerArmPinObj));

    recoilGuideObj->way().also(WindingPart::seated, WindingPart::seated + 1).when(isRodHome);
    recoilGuideObj->goesOn().when(isClear && isRodHome && in(followerArmPinObj));
    followerArmPinObj->liesUnder(lowerObj);
    followerArmPinObj->goesOn().when(in(operatingRodCatchObj));
    operatingRodCatchObj->liesUnder(lowerObj);
    operatingRodCatchObj->goesOn().when(!off(followerArmObj));
    followerArmObj->goesOn().when(off(lowerObj) && in(bulletGuideObj) && in(followerObj));
    followerObj->liesUnder(lowerObj);
    bulletGuideObj->goesOn().when(off(lowerObj));

    operatingRodObj->canLeave = isClear && off(recoilGuideObj) && off(operatingRodCatchObj);
    operatingRodObj->goesOn().when(isBoltBack);
    boltObj->goesOn().when(isClear);

    gazTubeLockObj->goesOn().when(in(gazTubeObj));
    gazTubeScrewObj->goesOn().when(in(gazTubeLockObj));
    ammoClipObj->goesOn().when(in(boltObj) && in(triggerHousingObj));
}
