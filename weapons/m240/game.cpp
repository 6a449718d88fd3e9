/*
 * Joins the gun's parts by conditions on one another's state. They decide when a takedown or
 * assembly step is done, when a part refuses the hand, what must be on or off before a part moves,
 * and what the rod needs to run and fire. The four groups share no variables, just the parts, so a
 * change of one part's phase can finish a step and at the same time free or block its neighbours.
 */
#include "weapons/m240/game.h"

COMPONENT(m240GameCtrl);

void m240GameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeOrder();
    describeAction();
}

void m240GameCtrl::describeSteps() {
    // Forward and on the sear both count as in, so a cocked rod still passes as assembled and
    // doesn't spoil the barrel step.
    const Condition isRodIn = is(slideObj, {m240Slide::inside, m240Slide::onSear});
    comesApart({recoilObj, buttStockObj, gripObj, gripLockObj, boltObj, boltPinObj, coverObj, coverPinObj,
                feedTrayObj, barrelObj, gasTubeObj, gasRegulatorObj, heatCoverObj});
    assembled.push_back(isRodIn);
    stripped.push_back(off(slideObj));

    detachingSteps.step("cocked")
        .clip("M240B_dCheck")
        .by({is(slideObj, m240Slide::onSear), in(gripObj)})
        .wants({off(beltObj), isUnfired, !off(coverObj), !off(feedTrayObj)});
    // A shot spoils the first step, not all that follow.
    detachingSteps.step("barrel out")
        .clip("M240B_dBarrel")
        .by(off(barrelObj))
        .wants({isRodIn, any(BulletFiredObj)});
    detachingSteps.step("gas system off")
        .clip("M240B_dGas")
        .by({off(heatCoverObj), off(gasTubeObj)})
        .wants({off(gasRegulatorObj)});
    detachingSteps.step("trigger housing off")
        .clip("M240B_dTrigger")
        .by(off(gripObj))
        .wants({off(gripLockObj)});
    detachingSteps.step("butt off").clip("M240B_dButtstock").by(off(buttStockObj));
    detachingSteps.step("return spring out").clip("M240B_dRecoil").by(off(recoilObj));
    detachingSteps.step("rod out").clip("M240B_dSlide").by(off(slideObj));
    detachingSteps.step("bolt off").clip("M240B_dBolt").by(off(boltObj)).wants({off(boltPinObj)});
    detachingSteps.step("tray off")
        .clip("M240B_dCover")
        .by(off(feedTrayObj))
        .wants({off(coverObj), off(coverPinObj)});

    // These mirror the takedown: what came off last goes on first, so the cover and tray begin and
    // the barrel ends. Nine steps become eight, as cocking has no counterpart.
    attachingSteps.step("cover closed")
        .clip("M240B_aCover")
        .by(in(coverObj))
        .wants({in(coverPinObj), in(feedTrayObj), off(beltObj)});
    attachingSteps.step("bolt on").clip("M240B_aBolt").by(in(boltPinObj)).wants({in(boltObj)});
    attachingSteps.step("rod in").clip("M240B_aSlide").by(isRodIn);
    attachingSteps.step("return spring in").clip("M240B_aRecoil").by(in(recoilObj));
    attachingSteps.step("butt on").clip("M240B_aButtstock").by(in(buttStockObj));
    attachingSteps.step("trigger housing on").clip("M240B_aTrigger").by(in(gripLockObj)).wants({in(gripObj)});
    attachingSteps.step("gas system on")
        .clip("M240B_aGas")
        .by({in(heatCoverObj), in(gasRegulatorObj)})
        .wants({in(gasTubeObj)});
    attachingSteps.step("barrel in").clip("M240B_aBarrel").by(in(barrelObj));
}

// A condition that holds here forbids the touch, while in describeOrder() one that holds permits
// the move. The !off(...) terms keep a part that lies loose free to be picked up: the housing is
// barred while both it and its pin are on, not once it is off.
void m240GameCtrl::describeTouch() {
    const Condition isFireback = slideObj->drivenBack();
    const Condition isCoverShut = in(coverObj);
    const Condition isBeltOff = off(beltObj);
    bar(gripObj, !off(gripObj) && !off(gripLockObj));
    bar(recoilObj, isFireback);
    bar(slideObj, (is(slideObj, {m240Slide::inside, m240Slide::onSear}) && isCoverShut) || isFireback);
    bar(boltPinObj, !off(boltPinObj) && !off(slideObj));
    bar(boltObj, in(boltObj) && in(boltPinObj));
    bar(coverPinObj, !off(coverPinObj) && isCoverShut);
    bar(feedTrayObj, !off(feedTrayObj) && (isCoverShut || !isBeltOff));
    bar(gasTubeObj, !off(gasTubeObj) && !off(gasRegulatorObj));
    bar(handlerObj, isFireback);
    bar(beltObj,
        (!isBeltOff && isCoverShut) || Condition([this] { return beltObj->isEmpty(); }, "it is empty"));
    bar(safetyObj, !in(gripObj));
}

// What has to be on, or off, before a part goes on or comes off.
void m240GameCtrl::describeOrder() {
    gripLockObj->goesOn().when(in(gripObj));
    boltPinObj->goesOn().when(in(boltObj));
    // With the next three rules this leaves one order: tray in, cover on and lifted, pin in, cover
    // shut. Taking the cover off needs the pin out first.
    coverPinObj->goesOn().when(is(coverObj, FeedCover::lifted));
    coverObj->canClose = in(coverPinObj);
    coverObj->canComeOff = off(coverPinObj);
    coverObj->goesOn().when(in(feedTrayObj));
    boltObj->goesOn().when(off(slideObj));

    // The rod leaves with its bolt pinned on. The bolt in turn goes on with the rod out, so the
    // two are joined and parted outside the receiver.
    slideObj->canLeave = off(buttStockObj) && off(recoilObj) && in(boltObj) && in(boltPinObj);
    recoilObj->liesUnder(buttStockObj);
    recoilObj->goesOn().when(is(slideObj, {m240Slide::inside, m240Slide::onSear}));
    // Just the half-way phase blocks the butt; a spring that is latched or wholly off does not.
    buttStockObj->goesOn().when(!is(recoilObj, m240Recoil::unlatched));

    barrelObj->way().also(LatchedPart::latched, LatchedPart::unlatched).when(off(beltObj));
    carryingHandleObj->frees = off(beltObj);
    gasTubeObj->liesUnder(barrelObj);
    gasRegulatorObj->comesOut = off(barrelObj);
    gasRegulatorObj->goesOn().when(in(gasTubeObj) && !held(gasTubeObj));
    beltObj->goesOn().when(!in(coverObj) && in(feedTrayObj) && in(barrelObj) && isChamberEmpty);
}

void m240GameCtrl::describeAction() {
    const Condition isSafe = is(safetyObj, SlidingSwitch::on);
    triggerObj->safeWhen = isSafe;
    // With the rod forward it doesn't stay on.
    safetyObj->way()
        .go(SlidingSwitch::on, SlidingSwitch::off)
        .notHeld()
        .anyPush()
        .when(!is(slideObj, m240Slide::onSear));

    // Without the housing no sear holds the rod, so it runs on by itself while there is something
    // to fire.
    slideObj->isFree = !in(gripObj);
    slideObj->sprungWhen = in(recoilObj);
    slideObj->firesWhen = in(barrelObj);
    // Asked anew at each call, so a turn of the regulator or a missing tube tells without further
    // wiring. No tube means a drive of 0.
    slideObj->gas = [this] { return gasTubeObj->isOff() ? 0 : gasRegulatorObj->drive(); };
    BulletEmmiterObj->feedsWhen = in(boltObj);
    // Held on the tray it is drawn out.
    beltObj->way().also(Belt::onTray).whileHeld(Spring::toEnd(0.5f));
}
