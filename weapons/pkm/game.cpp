/*
 * Ties the parts of the PKM together by conditions: which steps make up taking it apart and
 * putting it together, what a hand may touch, what must be on or off first, and what the action
 * needs to run. Conditions are combined once in describe() and handed to the parts, which ask them
 * during play. Inside describeOrder the order of lines matters, since the cover's rule is built
 * from the tray's, and the belt's canConnect from its isHeldThere.
 */
#include "weapons/pkm/game.h"

COMPONENT(pkmGameCtrl);

COMPONENT(pkmLatch);
COMPONENT(pkmGasKey);
COMPONENT(pkmRamrod);
COMPONENT(pkmShoulder);

void pkmGasKey::check(const Complaint& report) {
    Selector::check(report);
    // drive() uses the state as an index without a check of its own, so weakly, which is 2, needs
    // at least three entries.
    if (drives.size() <= weakly) report("it has three settings");
}

void pkmGameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeOrder();
    describeAction();
}

void pkmGameCtrl::describeSteps() {
    const Condition isCarrierIn = is(slideObj, {pkmSlide::inside, pkmSlide::onSear});
    comesApart({boxMagObj, coverObj, feedTrayObj, caseObj, ramrodObj, recoilObj, boltObj, barrelObj});
    // The carrier is added by hand because it counts as in on its rails and on the sear alike. The
    // two latches are added so that an open one keeps the weapon from being complete.
    assembled.insert(assembled.end(),
                     {isCarrierIn, is(barrelLockObj, pkmLatch::shut), is(ramrodLockObj, pkmLatch::shut)});
    stripped.push_back(off(slideObj));

    // A shot counts as trying this step, so firing a weapon that is to be taken apart is judged at
    // once, before any part is moved.
    detachingSteps.step("unloaded")
        .by({off(feedTrayObj), off(boxMagObj), is(BulletInserterObj, pkmBulletInserter::gone)})
        .triedBy(!isUnfired)
        .wants({off(coverObj), is(beltObj, {pkmBelt::inBox, DetailDetachable::loose}), isChamberEmpty,
                isUnfired, any(barrelLockObj), any(ramrodLockObj)});
    detachingSteps.step("cleaning kit out").by({off(caseObj), off(ramrodObj)}).wants({any(BulletFiredObj)});
    detachingSteps.step("return spring out").by(off(recoilObj));
    detachingSteps.step("bolt out").by(off(boltObj)).wants({off(slideObj)});
    detachingSteps.step("barrel off").by(off(barrelObj));

    attachingSteps.step("barrel locked").by({is(barrelLockObj, pkmLatch::shut), in(barrelObj)});
    attachingSteps.step("return spring in").by(in(recoilObj)).wants({in(boltObj), isCarrierIn});
    attachingSteps.step("cover closed").by(in(coverObj)).wants({in(feedTrayObj)});
    attachingSteps.step("cleaning kit in")
        .by({in(caseObj), in(ramrodObj), is(ramrodLockObj, pkmLatch::shut)});
    attachingSteps.step("box on").by(in(boxMagObj));
}

Condition pkmGameCtrl::isCarrierForward() const {
    // isInside comes first, so the fire position is asked only of a carrier on its rails.
    return {[this] { return slideObj->isInside() && slideObj->isOnFirePosition(); },
            "the bolt carrier must be forward"};
}

void pkmGameCtrl::describeTouch() {
    const Condition isFireback = slideObj->drivenBack();
    const Condition isCoverShut = in(coverObj);
    const Condition isBeltOn = is(beltObj, pkmBelt::onTray);
    for (DetailController* part : std::initializer_list<DetailController*>{
             flashHiderObj, brushObj, bipodHeadObj, legLObj, legRObj, gasKeyObj})
        bar(part, !isFiringGame);
    bar(caseObj, in(caseObj) && is(shoulderObj, pkmShoulder::shut));
    bar(ramrodObj,
        !off(ramrodObj) && (is(ramrodLockObj, pkmLatch::shut) || !is(bipodHeadObj, Bipod::spread)));
    for (FallingInsert* piece : {ramrod2Obj, ramrod3Obj})
        bar(piece, in(piece));
    // Once the tray is lifted the last group no longer counts, so a carrier drawn back does not
    // keep a hand from shutting it again.
    bar(feedTrayObj,
        isCoverShut || held(beltObj) || is(BulletEmmiterObj, BulletEmmiter::magazin) ||
            (in(feedTrayObj) && (isBeltOn || isFireback || !is(BulletInserterObj, pkmBulletInserter::gone))));
    bar(barrelLockObj, in(feedTrayObj));
    bar(recoilObj, !off(recoilObj) && (in(feedTrayObj) || !isCarrierForward()));
    bar(boltObj, !off(boltObj) && !off(slideObj));
    bar(slideObj, !off(slideObj) && (isCoverShut || isFireback));
    bar(boxMagObj, in(boxMagObj) && isBeltOn);
    bar(beltObj, (isCoverShut && isBeltOn) || held(coverObj) || !in(boxMagObj));
    bar(BulletInserterObj, !is(BulletInserterObj, pkmBulletInserter::onTray) || isCoverShut);
    bar(cockingSlideObj, isFireback);
    // A tutorial pulls it only to let the carrier forward.
    bar(triggerObj, is(safetyObj, SafetyLever::on) && isGuided);
}

// What has to be on, or off, before a part goes on or comes off.
void pkmGameCtrl::describeOrder() {
    const Condition isOpen = off(coverObj) && off(feedTrayObj);
    const Condition isCarrierIn = is(slideObj, {pkmSlide::inside, pkmSlide::onSear});
    const Condition isBarrelFree = is(barrelLockObj, pkmLatch::open);
    // The bolt must still be in: the carrier leaves before it, and goes back after it.
    slideObj->canLeave = isOpen && off(recoilObj) && in(boltObj);
    recoilObj->goesOn().when(isOpen && isCarrierForward());
    feedTrayObj->canClose = is(barrelLockObj, pkmLatch::shut);
    // The cover takes the tray along, so it needs all that the tray needs, and a carrier that is
    // not halfway in.
    coverObj->canClose = feedTrayObj->canClose.get() && (off(slideObj) || isCarrierIn);

    barrelObj->way().also(LatchedPart::latched, LatchedPart::unlatched).when(isBarrelFree);
    barrelObj->goesOn().when(isBarrelFree);
    carryingHandleObj->frees = isBarrelFree;
    // Each call covers one direction, hence the loop. The lock stays put while the barrel is
    // neither fully in nor fully off.
    for (const auto& [from, to] :
         {std::pair<int, int>{pkmLatch::shut, pkmLatch::open}, {pkmLatch::open, pkmLatch::shut}})
        barrelLockObj->way().also(from, to).when(in(barrelObj) || off(barrelObj));

    caseObj->goesOn().when(is(shoulderObj, pkmShoulder::open));
    shoulderObj->way().also(pkmShoulder::open, pkmShoulder::shut).when(in(caseObj) || off(caseObj));
    ramrodObj->goesOn().when(is(ramrodLockObj, pkmLatch::open) && is(bipodHeadObj, Bipod::spread));
    beltObj->isHeldThere = {[this] { return BulletInserterObj->holdsBelt(); },
                            "something must hold it there"};
    // Without isHeldThere in this rule a belt laid on the tray would slide off again as soon as it
    // was let go.
    beltObj->canConnect = off(coverObj) && in(feedTrayObj) && in(boxMagObj) && isFiringGame &&
                          beltObj->isHeldThere &&
                          Condition([this] { return !beltObj->isEmpty(); }, "it must hold cartridges");
}

void pkmGameCtrl::describeAction() {
    const Condition isSafe = is(safetyObj, SafetyLever::on);
    triggerObj->safeWhen = isSafe;
    // Only the way to safe asks for a released trigger; the way back is free.
    safetyObj->way()
        .also(SafetyLever::off, SafetyLever::on)
        .when({[this] { return triggerObj->triggeredPercent < 0.1f; }, "the trigger must be released"});
    cockingSlideObj->way().also(pkmCockingSlide::inSlot).rearStop(blockedBySafety, isSafe);
    slideObj->way().also(pkmSlide::inside).rearStop(blockedBySafety, isSafe);
    slideObj->isFree = off(recoilObj);
    slideObj->sprungWhen = in(recoilObj);
    slideObj->firesWhen = in(barrelObj);
    // The key is read at each call, so a turn of it counts without describing the action again.
    slideObj->gas = [this] { return gasKeyObj->drive(); };
    BulletEmmiterObj->feedsWhen = in(boltObj);
    // The tray alone is enough for the claw to grip a cartridge, but it drops onto the tray only
    // under a shut cover as well. That is why there are two rules.
    BulletInserterObj->isTrayShut = in(feedTrayObj);
    BulletInserterObj->isShut = in(coverObj) && in(feedTrayObj);
}
