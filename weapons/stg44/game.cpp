/*
 * Ties the parts of the StG 44 together. The stock is the key to the rest: its pin holds it, it
 * keeps the spring in, and the grip swings and the carrier leaves only once it is off. The
 * conditions made here are asked again as the game runs, while the steps give the order of the
 * lessons and the bars keep parts out of reach.
 */
#include "weapons/stg44/game.h"

COMPONENT(stg44GameCtrl);

void stg44GameCtrl::describe() {
    describeSteps();
    describeTouch();

    const Condition isStockOff = off(stockObj);
    const Condition isFireback = slideObj->drivenBack();
    stockLockObj->goesOn().when(in(stockObj));
    stockObj->isPinned = in(stockLockObj);
    // With the carrier on, 0.6 open lets the stock on and 0.7 does not. A carrier that is off is
    // no obstacle, so that is asked first.
    stockObj->goesOn().when({[this] { return slideObj->isOff() || slideObj->getOpenPercent() < 0.7f; },
                             "the bolt carrier stands in its way"});

    lowerObj->way().also(HingedReceiver::closed, HingedReceiver::open).when(isStockOff);
    lowerObj->way().also(HingedReceiver::open, HingedReceiver::closed).when(isStockOff);
    lowerObj->stopsWhen = !isStockOff;

    slideObj->canLeave = isStockOff;  // the shot that knocks the stock off is spent on that
    slideObj->sprungWhen = in(springRootObj) && !isStockOff;
    // Without the gas pin a shot drives the carrier back no farther than unlockingTravel. Drawn by
    // hand it isn't stopped there, since isFireback is part of the condition.
    slideObj->way()
        .also(ThrownCarrier::inside)
        .rearStop(slideObj->unlockingTravel, isFireback && off(gasPinObj));

    // Only a closed bolt lets the trigger be pulled. One that is pulled already stays so.
    const Condition isBoltOpen([this] { return !slideObj->isOnFirePosition(); }, "the bolt is open");
    const Condition isPulled([this] { return triggerObj->isHammerReleased(); }, "the trigger is pulled");
    triggerObj->safeWhen = is(safetyObj, SafetyLever::on);
    // A trigger pulled before the bolt opened is exempt, or it would be stopped in the middle of
    // its pull when the carrier goes back.
    triggerObj->stoppedWhen = isBoltOpen && !isPulled;
    hammerObj->strikesWhen = in(boltObj) && in(lowerObj);
    BulletEmmiterObj->feedsWhen = !off(boltObj);
}

void stg44GameCtrl::describeSteps() {
    comesApart({magazineObj, stockObj, stockLockObj, springRootObj, slideObj, boltObj});
    // The grip is missing from the list above because it swings on its hinge. For it, "not in"
    // counts as stripped.
    assembled.push_back(in(lowerObj));
    stripped.push_back(!in(lowerObj));

    detachingSteps.step("magazine out").clip("stg44_disMag").by(off(magazineObj));
    detachingSteps.step("chamber cleared").clip("stg44_disCheck").by(isChamberEmpty);
    detachingSteps.step("stock off").clip("stg44_disStock").by(off(stockObj)).wants({off(stockLockObj)});
    detachingSteps.step("spring out").clip("stg44_disSpring").by(off(springRootObj));
    detachingSteps.step("grip swung down").clip("stg44_disLower").by(!in(lowerObj));
    detachingSteps.step("carrier out").clip("stg44_disSlide").by(off(slideObj));
    detachingSteps.step("bolt off").clip("stg44_disBolt").by(off(boltObj));

    attachingSteps.step("bolt on").clip("stg44_assBolt").by(in(boltObj)).wants({isChamberEmpty});
    attachingSteps.step("carrier in").clip("stg44_assSlide").by(in(slideObj));
    attachingSteps.step("grip swung up").clip("stg44_assLower").by(in(lowerObj));
    attachingSteps.step("spring in").clip("stg44_assSpring").by(in(springRootObj));
    // The pin finishes this step, as it goes in only when the stock is on.
    attachingSteps.step("stock pinned").clip("stg44_assStock").by(in(stockLockObj)).wants({in(stockObj)});
    attachingSteps.step("magazine in").clip("stg44_assMag").by(in(magazineObj));
}

void stg44GameCtrl::describeTouch() {
    const Condition isDriven([this] { return slideObj->isDriven(); }, "a shot drives it");
    const Condition isStockOn = !off(stockObj);
    // The stock can't be grasped until its pin is out, nor while a shot drives the carrier.
    bar(stockObj, isStockOn && (isDriven || in(stockLockObj)));
    bar(springRootObj, in(springRootObj) && (isStockOn || isDriven));
    bar(slideObj, isDriven);
    bar(lowerObj, in(lowerObj) && in(stockLockObj));
    // Whichever of trigger and safety is held first puts the other out of reach, so two fingers
    // can't move both at once.
    bar(triggerObj, held(safetyObj));
    bar(safetyObj, held(triggerObj));
}
