#include "weapons/vss/game.h"

COMPONENT(VSSGameController);

void VSSGameController::describe() {
    describeAction();
    describeOrder();
    describeSteps();
    describeTouch();
}

Condition VSSGameController::isGone(const DetailController* part) {
    return off(part) ||
           Condition([part] { return !part->object->activeSelf(); }, "it must not be in this game");
}

void VSSGameController::describeAction() {
    strikerObj->openness = [this] { return slideObj->isInside() ? slideObj->getOpenPercent() : 0.0f; };
    strikerObj->sprungWhen = strikerObj->isUnderSear = in(fireSpringObj);
    strikerObj->strikesWhen =
        in(boltObj) && Condition([this] { return slideObj->isOnFirePosition(); }, "the slide must be closed");
    // A striker that no sear holds bears on the carrier.
    slideObj->isPushedShut = in(fireSpringObj) && [this] { return !strikerObj->isCocked; };
    triggerObj->safeWhen = is(safetyObj, FireSelector::safe);
    // With the striker on the disconnector the button only clicks.
    const Condition isCutOff([this] { return triggerObj->isToBeLetGo(); }, "the trigger must be let go");
    selectorObj->way().also(FireSelector::single, FireSelector::automatic).when(!isCutOff);
    selectorObj->way()
        .go(FireSelector::single, FireSelector::single)
        .held()
        .letGo()
        .sound(selectorObj->soundToggle);
    safetyObj->stopAt(safetyObj->autoAngle, slideObj->drawnBack());
    BulletEmmiterObj->feedsWhen = in(boltObj);
}

// Which part comes off, and goes on, before which other one.
void VSSGameController::describeOrder() {
    const Condition isSightOff = isGone(psoObj);
    const Condition isSilencerOff = isGone(silencerObj);
    const Condition isStrikerOff = off(strikerObj);
    const Condition isCarrierClosed([this] { return in(slideObj)() && slideObj->getOpenPercent() < 0.15f; },
                                    "the bolt carrier must be closed");
    // Behind a closed carrier a pulled trigger lets it go.
    const Condition isStrikerForward =
        isCarrierClosed &&
        Condition(
            [this] {
                const bool isPulled = triggerObj->way().current().number == Trigger::pulled;
                return in(strikerObj)() && (isPulled || strikerObj->getAttachedPercent() < 0.3f);
            },
            "the striker must stand forward");

    coverObj->way().also(ReceiverCover::closed, ReceiverCover::lifted).when(isSightOff);
    coverObj->goesOn().when(isSightOff && !slideObj->drawnBack());
    fireSpringObj->way().also(RecoilRod::seated, RecoilRod::lifted).when(isStrikerForward);
    fireSpringObj->goesOn().when(isStrikerForward);
    fireSpringObj->liesUnder(recoilObj);
    fireSpringObj->liesUnder(coverObj);
    strikerObj->liesUnder(fireSpringObj);
    strikerObj->liesUnder(recoilObj);
    strikerObj->goesOn().when(isCarrierClosed && in(boltObj) && off(coverObj));
    slideObj->way().also(LiftedCarrier::inside, LiftedCarrier::lifted).when(isStrikerOff && isSightOff);
    slideObj->goesOn().when(isStrikerOff && isSightOff);
    gasTubeObj->liesUnder(slideObj);
    gasTubeObj->goesOn().when(off(coverObj));
    if (!silencerHoldsHandguard) return;
    handGuardObj->goesOn().when(isSilencerOff);
    bar(handGuardObj, !off(handGuardObj) && !isSilencerOff);
    silencerObj->goesOn().when(!is(handGuardObj, LatchedPart::unlatched));
}

void VSSGameController::describeSteps() {
    comesApart({magObj, psoObj, silencerObj, coverObj, recoilObj, fireSpringObj, strikerObj, slideObj,
                boltObj, handGuardObj, gasTubeObj, stockObj});

    detachingSteps.step("magazine out").by(off(magObj)).wants({isUnfired});
    detachingSteps.step("striker let go").by(is(triggerObj, SearTrigger::free)).wants({isChamberEmpty});
    detachingSteps.step("sight off").by(off(psoObj)).wants({any(triggerObj), any(BulletFiredObj)});
    detachingSteps.step("silencer off").by(off(silencerObj));
    detachingSteps.step("cover off").by(off(coverObj));
    detachingSteps.step("recoil spring out").by(off(recoilObj));
    detachingSteps.step("firing spring out").by(off(fireSpringObj));
    detachingSteps.step("striker out").by(off(strikerObj));
    detachingSteps.step("carrier out").by(off(slideObj));
    detachingSteps.step("bolt out").by(off(boltObj));
    detachingSteps.step("handguard off").by(off(handGuardObj));
    detachingSteps.step("gas tube off").by(off(gasTubeObj));
    detachingSteps.step("stock off").by(off(stockObj));

    attachingSteps.step("stock on").by(in(stockObj)).wants({isChamberEmpty});
    attachingSteps.step("gas tube on").by(in(gasTubeObj));
    attachingSteps.step("handguard on").by(in(handGuardObj));
    attachingSteps.step("bolt in").by(in(boltObj));
    attachingSteps.step("carrier in").by(in(slideObj));
    attachingSteps.step("striker in").by(in(strikerObj));
    attachingSteps.step("firing spring in").by(in(fireSpringObj));
    attachingSteps.step("recoil spring in").by(in(recoilObj));
    attachingSteps.step("cover on").by(in(coverObj));
    attachingSteps.step("silencer on").by(in(silencerObj));
    attachingSteps.step("sight on").by(in(psoObj));
    attachingSteps.step("magazine in").by(in(magObj));
}

void VSSGameController::describeTouch() {
    const Condition isFireback = slideObj->drivenBack();
    const Condition isCarrierBack = slideObj->drawnBack();
    const Condition isCoverOn = !off(coverObj);
    bar(recoilObj, !off(recoilObj) && (isCoverOn || isFireback || isCarrierBack));
    bar(coverObj, (in(coverObj) && isCarrierBack) || (isCoverOn && held(slideObj)));
    bar(slideObj, !off(slideObj) && (held(coverObj) || isFireback));
}
