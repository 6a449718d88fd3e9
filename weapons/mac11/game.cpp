/*
 * Sets the rules by which the MAC-11 fires, is touched and comes apart. describe() hands over the
 * steps and the bars first, then fills in the conditions that the bolt, trigger, stock lock and
 * pins go by. The upper receiver decides much of this: with it in, the bolt can fire; with it off
 * and let go, the bolt and its handle can leave.
 */
#include "weapons/mac11/game.h"

COMPONENT(mac11GameCtrl);

void mac11GameCtrl::describe() {
    describeSteps();
    describeTouch();

    const Condition isSafe = is(safetyObj, SlidingSwitch::on);
    // Safe limits the bolt only with the upper receiver in, so it does not keep the bolt from
    // being taken out later.
    boltObj->isSafe = isSafe && in(upperObj);
    stockLockObj->isCaught = {[this] { return stockObj->isLocked(); }, "the stock must be locked"};
    triggerObj->safeWhen = isSafe;
    boltObj->isFree = !in(upperObj);
    boltObj->sprungWhen = !off(upperObj);
    boltObj->firesWhen = BulletEmmiterObj->feedsWhen = in(upperObj);
    chargeHandleObj->canPass = boltObj->canLeave = off(upperObj) && !held(upperObj);
    // Put in too far it is drawn back to where its handle fits, and no further.
    const Condition isPutTogether([this] { return gameMode == tutorial_attach; },
                                  "the tutorial puts it together");
    for (const int leg : {mac11Bolt::inside, mac11Bolt::onSear})
        boltObj->way().also(leg, mac11Bolt::takingOut).when(!(isPutTogether && in(stockObj)));
    pinObj->goesOn().when(in(upperObj));
    pinLockObj->goesOn().when(in(pinObj) && !held(pinObj));
}

void mac11GameCtrl::describeSteps() {
    const Condition isBoltIn = is(boltObj, {mac11Bolt::inside, mac11Bolt::onSear});
    const Condition isStockIn =
        is(stockObj, {mac11Stock::drawnOut, mac11Stock::pushedIn, mac11Stock::sliding});
    comesApart({magObj, pinObj, pinLockObj, upperObj, chargeHandleObj});
    // Bolt and stock are added here since more than one phase counts as assembled: the bolt may be
    // inside or on the sear, and the stock need only not be off.
    assembled.insert(assembled.end(), {isBoltIn, !off(stockObj)});
    stripped.insert(stripped.end(), {off(boltObj), off(stockObj)});

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isChamberEmpty, is(boltObj, mac11Bolt::inside), isStockIn});
    detachingSteps.step("bolt cocked").by({is(boltObj, mac11Bolt::onSear), in(upperObj)});
    detachingSteps.step("upper receiver off")
        .by(off(upperObj))
        .wants({off(pinObj), off(pinLockObj), isBoltIn});
    detachingSteps.step("bolt out").by(off(boltObj)).wants({off(chargeHandleObj)});
    detachingSteps.step("stock off").by(off(stockObj));

    attachingSteps.step("stock on").by(in(stockObj)).wants({isChamberEmpty});
    attachingSteps.step("bolt and handle in").by(in(chargeHandleObj)).wants({isBoltIn, isStockIn});
    attachingSteps.step("upper receiver pinned").by(in(pinLockObj)).wants({in(pinObj), in(upperObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void mac11GameCtrl::describeTouch() {
    const Condition isStockLocked([this] { return stockObj->isLocked(); }, "the stock is locked");
    const Condition isFireback = boltObj->drivenBack();
    // Whoever takes the upper receiver is not to move what is in it.
    const Condition isUpperMoving = (off(upperObj) && held(upperObj)) || (!off(upperObj) && off(pinObj));
    // A handle half drawn bars both the upper receiver and the bolt until it is pushed in or taken
    // out.
    const Condition isHandleHalfOut = is(chargeHandleObj, BoltHandle::drawn);
    bar(stockLockObj, !isStockLocked);
    // With the line below this sets the order of taking apart: the pin's lock, then the pin, then
    // the upper receiver.
    bar(pinObj, in(pinObj) && !off(pinLockObj));
    bar(upperObj, in(upperObj) && !off(pinObj));
    bar(upperObj, isHandleHalfOut);
    bar(boltObj, isFireback || (!off(boltObj) && (isUpperMoving || isHandleHalfOut)));
    bar(chargeHandleObj, !off(chargeHandleObj) && !off(boltObj) && isUpperMoving);
    bar(safetyObj, held(triggerObj));
}
