/*
 * Declares the rules of the FN FAL game: its steps, which parts a hand may take, and how carrier,
 * receiver, gas parts and hammer depend on each other. The state of the lower receiver runs
 * through nearly all of it: closed, the rifle feeds and strikes; open, the carrier and cover can
 * come out. The conditions are built once and asked during play, so they follow the parts as these
 * move.
 */
#include "weapons/fnfal/game.h"

COMPONENT(fnfalGameCtrl);

void fnfalGameCtrl::describe() {
    describeSteps();
    describeTouch();

    const Condition isOpen = is(lowerObj, fnfalLower::open);
    const Condition isClosed = is(lowerObj, fnfalLower::closed);
    // A carrier that is off counts as home, otherwise an empty receiver could be neither opened
    // nor shut.
    const Condition isCarrierHome([this] { return slideObj->isOff() || slideObj->isOnFirePosition(); },
                                  "the bolt carrier is drawn back");
    lowerLockObj->way().also(fnfalLowerLock::locked, fnfalLowerLock::open).when(isCarrierHome);
    const Condition isCoverHalfOn(
        [this] {
            // Travel up to 0.02 still counts as seated, so a cover that rests slightly off zero
            // doesn't keep the receiver open.
            constexpr float kHome = 0.02f;
            return !coverObj->isOff() && coverObj->travelled() > kHome;
        },
        "the cover is half on");
    // The lower is stopped by whatever would stand in its way, even when the lever would let it
    // move.
    lowerObj->stopsWhen = !isCarrierHome || isCoverHalfOn;
    coverObj->goesOn().when(isOpen);

    // The rear stop holds only in a closed receiver; open, the carrier has to travel past it to
    // come out.
    slideObj->way().also(fnfalSlide::inside).rearStop(slideObj->rearStop, isClosed);
    slideObj->goesOn().when(in(boltObj));
    // Let go just short of its place it would keep the receiver open, and nobody would see why.
    slideObj->way().also(fnfalSlide::inside).spring(Spring::toStart(1).when(isOpen && [this] {
        // Let go at 0.15 the carrier runs home; at 0.5 it stays, so one can look in without
        // holding it.
        constexpr float kNearly = 0.2f;
        return slideObj->getOpenPercent() < kNearly;
    }));
    slideObj->canLeave = isOpen;
    slideObj->worksWhen = isClosed;
    // This is what makes a touch on the carrier pass to the charging handle.
    slideObj->isCovered = isClosed && in(coverObj);

    pistonObj->isUncovered = off(gasPortObj);
    pistonObj->getsGas = in(gasPortObj) || is(pistonObj, fnfalPiston::comingOut);
    gasPortObj->isPushedOut = !off(pistonObj);
    // The limit is twice the distance the piston springs out: if springsOut were 0.1, a piston at
    // 0.15 would pass and one at 0.25 be refused.
    const Condition isPistonNearlyIn(
        [this] { return pistonObj->getInCurrentBoundsPercentPosition() < 2 * pistonObj->springsOut; },
        "the piston must be nearly in");
    // A piston that has merely sprung out doesn't block the plug, so the two can go in together.
    gasPortObj->goesOn().when(!is(pistonObj, fnfalPiston::comingOut) || isPistonNearlyIn);

    BulletEmmiterObj->feedsWhen = in(boltObj) && isClosed;
    hammerObj->strikesWhen = in(boltObj) && isClosed;
    hammerObj->isExposed = isOpen;
}

void fnfalGameCtrl::describeSteps() {
    const Condition isOpen = is(lowerObj, fnfalLower::open);
    const Condition isClosed = is(lowerObj, fnfalLower::closed);
    comesApart({magObj, coverObj, slideObj, boltObj, gasPortObj, pistonObj});
    assembled.push_back(isClosed);
    stripped.push_back(isOpen);

    // Removing the magazine comes before clearing the chamber, since working the action with it in
    // would feed the next round.
    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("receiver open").by(isOpen);
    detachingSteps.step("cover off").by(off(coverObj));
    // The bolt comes out with the carrier and only then leaves it, so the carrier is asked for
    // first.
    detachingSteps.step("carrier and bolt out").by(off(boltObj)).wants({off(slideObj)});
    detachingSteps.step("gas parts out").by(off(pistonObj)).wants({off(gasPortObj)});

    attachingSteps.step("gas parts in")
        .by({in(gasPortObj), in(pistonObj)})
        .wants({isUnfired, isChamberEmpty});
    attachingSteps.step("carrier and bolt in").by(in(slideObj)).wants({in(boltObj)});
    attachingSteps.step("cover on").by(in(coverObj));
    attachingSteps.step("receiver closed").by(isClosed);
    attachingSteps.step("magazine in").by(in(magObj));
}

void fnfalGameCtrl::describeTouch() {
    const Condition isOpen = is(lowerObj, fnfalLower::open);
    const Condition isClosed = is(lowerObj, fnfalLower::closed);
    const Condition isFireback = slideObj->drivenBack();
    const Condition isPistonDriven([this] { return pistonObj->isOnFire || pistonObj->isFlying(); },
                                   "the gas drives the piston");
    const Condition isPortFlying([this] { return gasPortObj->isFlying(); }, "it flies");
    // The piston is out of reach behind its plug, and also while the gas moves it. Once off, it
    // can be taken freely.
    bar(pistonObj, !off(pistonObj) && (!off(gasPortObj) || isPistonDriven));
    bar(gasPortObj, !off(gasPortObj) && isPortFlying);
    bar(slideObj, !off(slideObj) && isFireback);
    bar(lowerObj, isClosed && is(lowerLockObj, fnfalLowerLock::locked));
    // No hand can turn the lever back while the rifle is open; shutting the lower does that.
    bar(lowerLockObj, isOpen);
    bar(coverObj, in(coverObj) && isClosed);
    bar(handLeverObj, !isFiringGame);
    // A pull on the trigger of an open rifle would otherwise drag at the hinged lower.
    bar(triggerObj, isOpen);
    bar(selectorObj, isOpen);
}
