/*
 * Sets the order in which this rifle opens and closes. Two helpers add the steps and the bars, and
 * describe() then chains the parts: the pin frees the lower receiver, that frees the stock, and
 * without the stock the spring, the handle and the carrier can leave. Assembly runs the chain
 * backwards, with goesOn() refusing a part whose place is not ready. The rules inside the carrier
 * come from carrierGroup(), which describe() and describeTouch() both ask.
 */
#include "weapons/scar/game.h"

#include "core/parts/root_detail.h"

COMPONENT(ScarGameCtrl);
COMPONENT(scarSelector);

void ScarGameCtrl::describe() {
    describeSteps();
    describeTouch();

    static constexpr float kHome = 0;
    const Condition isStockOff = off(stockRootObj);
    // With the pin in, the lower receiver has no play at all: the stop at 0 keeps it at the start
    // of its seat, and the next line also forbids the tipping.
    lowerObj->way().also(scarLower::seated).rearStop(kHome, in(pinObj));
    lowerObj->way().also(scarLower::seated, scarLower::tipping).when(!in(pinObj));
    lowerObj->goesOn().when(!is(stockRootObj, LatchedPart::unlatched));
    stockRootObj->way().also(LatchedPart::latched, LatchedPart::unlatched).when(off(lowerObj));
    stockRootObj->goesOn().when(off(lowerObj) && !is(recoilObj, scarRecoil::unlatched));
    recoilObj->goesOn().when(isStockOff && is(slideObj, SlotCarrier::inside));
    // The stock is what stops the carrier at the rear. Once it is off, the stop is lifted and
    // canLeave lets the carrier run out.
    slideObj->way().also(SlotCarrier::inside).rearStop(slideObj->rearStop, !isStockOff);
    slideObj->sprungWhen = in(recoilObj);
    slideObj->canLeave = isStockOff;
    slideObj->goesOn().when(carrierGroup().isReady());
    carrierGroup().describeOrder();
    slideHandlerObj->canPass = isStockOff;
    slideHandlerObj->goesOn().when(off(recoilObj));  // that drives the carrier away from the slot
    gasKeyObj->goesOn().when(in(pistonObj));
    selectorObj->stopAt(selectorObj->blockedByHammerAngle, is(hammerObj, SearedHammer::free));
    slideStopObj->raisedByHandWhen = never;
    // Feeding and striking both need the lower receiver, so an open rifle neither chambers a round
    // nor fires one.
    BulletEmmiterObj->feedsWhen = in(boltObj) && in(lowerObj);
    hammerObj->strikesWhen = in(strikerObj) && in(lowerObj);
    hammerObj->isExposed = !in(lowerObj);
}

void ScarGameCtrl::describeSteps() {
    comesApart({magObj, lowerObj, stockRootObj, recoilObj, slideObj, slideHandlerObj, boltObj, boltPinObj,
                strikerObj, strikerPinObj, pistonObj, gasKeyObj});
    // The pin opens but does not come off, so it is missing from the list above and its two end
    // states are added by hand.
    assembled.push_back(in(pinObj));
    stripped.push_back(is(pinObj, TakeDownPin::open));

    detachingSteps.step("magazine out").by(off(magObj)).wants({isUnfired});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("stock off").by(off(stockRootObj)).wants({off(lowerObj), any(pinObj)});
    detachingSteps.step("carrier out").by(off(slideObj)).wants({off(recoilObj), off(slideHandlerObj)});
    // The pins and the striker that hold the bolt count towards the same step, so it is not done
    // while one of them is still in.
    detachingSteps.step("bolt out")
        .by(off(boltObj))
        .wants({off(boltPinObj), off(strikerObj), off(strikerPinObj)});
    detachingSteps.step("gas piston out").by(off(pistonObj)).wants({off(gasKeyObj)});

    attachingSteps.step("gas regulator in")
        .by(in(gasKeyObj))
        .wants({isUnfired, isChamberEmpty, in(pistonObj), any(pinObj)});
    // The retaining pin goes in last and ends the step, as it locks the striker that is already in
    // place.
    attachingSteps.step("bolt in").by(in(strikerPinObj)).wants({in(boltObj), in(boltPinObj), in(strikerObj)});
    attachingSteps.step("carrier in").by({in(slideObj), in(slideHandlerObj), in(recoilObj)});
    attachingSteps.step("receiver pinned").by({in(pinObj), in(lowerObj), in(stockRootObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void ScarGameCtrl::describeTouch() {
    const Condition isOpen = !in(lowerObj);
    const Condition isStockLoose = isOpen || !in(stockRootObj);
    // Held by the stock, all of it comes along.
    bar(stockBodyObj, isStockLoose || isTurnedOver);
    bar(stockCheekObj, isStockLoose);
    bar(stockTailObj, isStockLoose);
    bar(recoilObj, !off(recoilObj) && !off(stockRootObj));
    for (const auto& [part, isBarred] : carrierGroup().barred())
        bar(part, isBarred);
    bar(pistonObj, !off(pistonObj) && !off(gasKeyObj));
    // An open pin can't be pushed home while the lower receiver is away from its seat.
    bar(pinObj, !in(pinObj) && isOpen);
    // These sit in the lower receiver and are out of use as long as it is open.
    for (DetailController* part :
         std::initializer_list<DetailController*>{triggerObj, selectorObj, slideStopObj, magLockObj})
        bar(part, isOpen);
}
