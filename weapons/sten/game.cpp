/*
 * Ties the parts of the Sten together by conditions: what holds what, what must be on before
 * another goes on, and what can't be grasped. Bolt, spring, cap and stock go on in that order,
 * because each asks for the one before it. The steps judge the order in which the player works,
 * while the bars of describeTouch take parts out of reach.
 */
#include "weapons/sten/game.h"

COMPONENT(stenGameCtrl);

void stenGameCtrl::describe() {
    describeSteps();
    describeTouch();

    boltHandlerObj->canPass = off(recoilCapObj);
    boltObj->canLeave = off(boltHandlerObj) && off(recoilObj);
    boltObj->isBlocked = is(boltHandlerObj, stenBoltHandler::pushedIn);
    boltObj->way().also(stenBolt::onSear, stenBolt::inNotch).when(!off(boltHandlerObj));
    // A spring without its cap has nothing to press against, so both must be in before the bolt is
    // driven.
    boltObj->sprungWhen = in(recoilObj) && in(recoilCapObj);
    // With barrel or sleeve not fully in there is no shot, and stenBolt::misfire shoves the barrel
    // instead.
    boltObj->firesWhen = in(barrelObj) && in(barrelSleeveObj);
    barrelSleeveObj->goesOn().when(!off(barrelObj));
    recoilObj->goesOn().when(!off(boltObj));
    recoilCapObj->goesOn().when(in(recoilObj));
    magObj->goesOn().when(is(magReceiverObj, stenMagReceiver::locked));
    // The turned housing keeps its lock half in.
    magReceiverLockObj->way().also(ReleaseButton::pressed).spring(Spring::toStart(0.3f).when([this] {
        // At 0.8 the spring still pushes the lock back; at 0.5 it stops, which leaves the lock
        // half in.
        return magReceiverLockObj->travelled() > 0.5f;
    }));
    const std::vector<stenStock*> stocks = {stock1Obj, stock2Obj, stock3Obj};
    for (stenStock* stock : stocks) {
        // Held by reference, so that the conditions added in the inner loop reach the stock's own
        // transition. Each stock ends up with three: the cap in and both others off.
        Transition& on = stock->goesOn().when(in(recoilCapObj));
        for (stenStock* other : stocks) {
            if (other != stock) on.when(off(other));
        }
    }
}

void stenGameCtrl::describeSteps() {
    const Condition isBoltIn = is(boltObj, {stenBolt::inside, stenBolt::onSear, stenBolt::inNotch});
    // Pushed in to make it safe, it is in as well.
    const Condition isHandleIn = is(boltHandlerObj, {stenBoltHandler::seated, stenBoltHandler::pushedIn});
    comesApart({magObj, recoilCapObj, recoilObj, barrelObj, barrelSleeveObj});
    // Any one stock makes the weapon whole, but all three must be off before it counts as
    // stripped.
    assembled.insert(assembled.end(),
                     {isBoltIn, isHandleIn, in(stock1Obj) || in(stock2Obj) || in(stock3Obj)});
    stripped.insert(stripped.end(),
                    {off(boltObj), off(boltHandlerObj), off(stock1Obj), off(stock2Obj), off(stock3Obj)});

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isChamberEmpty, is(boltObj, stenBolt::inside), in(stock1Obj)});
    detachingSteps.step("bolt cocked").by(is(boltObj, stenBolt::onSear)).wants({in(boltHandlerObj)});
    detachingSteps.step("spring out").by(off(recoilObj)).wants({off(stock1Obj), off(recoilCapObj), isBoltIn});
    detachingSteps.step("bolt out").by(off(boltObj)).wants({off(boltHandlerObj)});
    detachingSteps.step("barrel out").by(off(barrelObj)).wants({off(barrelSleeveObj)});

    attachingSteps.step("barrel held by its sleeve")
        .by(in(barrelSleeveObj))
        .wants({!off(barrelObj), isChamberEmpty});
    attachingSteps.step("handle in the bolt").by(in(boltHandlerObj)).wants({isBoltIn});
    // The step goes by stock1Obj: another stock completes the weapon but not this step.
    attachingSteps.step("stock on").by(in(stock1Obj)).wants({in(recoilCapObj), in(recoilObj), isHandleIn});
    attachingSteps.step("magazine in").by(in(magObj));
}

void stenGameCtrl::describeTouch() {
    const Condition isFireback = boltObj->drivenBack();
    const Condition isHousingLocked = is(magReceiverObj, stenMagReceiver::locked);
    // The exception for a held barrel keeps the bar from taking it out of the hand that is moving
    // it.
    bar(barrelObj, !off(barrelObj) && !off(barrelSleeveObj) && !held(barrelObj));
    bar(magReceiverLockObj, !isHousingLocked || !off(magObj));
    bar(magObj->magLockObj, !isHousingLocked);
    bar(recoilCapObj, !off(recoilCapObj) && isFireback);
    bar(recoilObj, !off(recoilObj) && !off(recoilCapObj));
    // With the handle out and the cap in, the bolt lies shut in the receiver and can't be reached.
    bar(boltObj, isFireback || (!off(boltObj) && off(boltHandlerObj) && in(recoilCapObj)));
    bar(boltHandlerObj, !off(boltHandlerObj) && isFireback);
    for (stenStock* stock : {stock1Obj, stock2Obj, stock3Obj}) {
        // A finger on the cap goes to the stock that is on, and that must stay within reach while
        // it is held. Once it hangs unlatched, the cap is barred until it is gone or latched
        // again.
        bar(stock, in(stock) && !held(stock));
        bar(recoilCapObj, is(stock, stenStock::unlatched));
    }
}
