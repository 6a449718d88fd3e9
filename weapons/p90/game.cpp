/*
 * Lays down in which order the weapon comes apart and what each part blocks meanwhile. describe()
 * sets up the steps and touch limits, then joins the parts by conditions that are asked anew as
 * the game goes on. The receiver frees the bolt, the bolt frees the butt plate, and the plate
 * frees the hammer group. Assembly runs the other way.
 */
#include "weapons/p90/game.h"

COMPONENT(p90GameCtrl);

void p90GameCtrl::describe() {
    describeSteps();
    describeTouch();

    const Condition isReceiverOff = off(receiverObj);
    Legs& slide = slideObj->way();
    // A closed dust cover holds a drawn bolt back, and a hammer that is down stops the bolt on its
    // rail, so it must be cocked before the bolt can leave.
    slide.also(p90Slide::inside).frontStop(slideObj->coverStop, is(dustCoverObj, p90DustCover::closed));
    slide.also(p90Slide::onRail).rearStop(slideObj->hammerStop, is(hammerObj, PulledHammer::free));
    slide.also(p90Slide::inside, p90Slide::onRail).when(isReceiverOff && isChamberEmpty);
    slideObj->goesOn().when(isReceiverOff);
    slideObj->isPushedHome = !isReceiverOff;
    handleObj->reachesSlide = in(receiverObj);
    // Both conditions must hold: the butt plate is in, and the bolt can yield to the receiver.
    receiverObj->goesOn()
        .when(in(stockPlateObj))
        .when(Condition([this] { return slideObj->givesWay(); }, "the bolt stands in its way"));
    // On its rail the bolt is already clear of the plate, so it needn't be off altogether.
    const Condition isBoltAway = off(slideObj) || is(slideObj, p90Slide::onRail);
    stockPlateObj->way().also(LatchedPart::latched, LatchedPart::unlatched).when(isBoltAway);
    // The plate can't latch over a hammer group that is only half in.
    stockPlateObj->way()
        .also(LatchedPart::unlatched, LatchedPart::latched)
        .when(!is(usmObj, LatchedPart::unlatched));
    usmObj->goesOn().when(off(stockPlateObj));
    hammerObj->isExposed = !in(usmObj);
    hammerObj->strikesWhen = in(receiverObj);
    dustCoverObj->isLatchThere = in(usmObj);
    magObj->goesOn().when(in(receiverObj));
}

void p90GameCtrl::describeSteps() {
    comesApart({magObj, receiverObj, slideObj, stockPlateObj, usmObj});

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("receiver off").by(off(receiverObj));
    detachingSteps.step("bolt out").by(off(slideObj));
    detachingSteps.step("hammer group out").by({off(stockPlateObj), off(usmObj)});

    // The hammer group has no step of its own here, but the plate would shut it out, so it is
    // demanded along with the plate.
    attachingSteps.step("butt plate on").by(in(stockPlateObj)).wants({isUnfired, isChamberEmpty, in(usmObj)});
    attachingSteps.step("bolt in").by(!off(slideObj));
    attachingSteps.step("receiver on").by(in(receiverObj));
    attachingSteps.step("magazine on").by(in(magObj));
}

void p90GameCtrl::describeTouch() {
    // A receiver that is in can't be pulled off directly. Its button has to release it, and that
    // in turn is barred until the magazine is off.
    bar(receiverObj, in(receiverObj));
    bar(receiverLockObj, !in(receiverObj) || !off(magObj));
    bar(handleObj, !in(receiverObj) || slideObj->drivenBack());
    bar(slideObj, !off(slideObj) && !off(receiverObj));
    bar(usmObj, in(usmObj) && !off(stockPlateObj));
    // A tutorial has no use for it: a hammer that is down would keep the bolt in.
    bar(triggerObj, held(selectorObj) || !in(receiverObj) || (isGuided && isChamberEmpty));
    bar(selectorObj, held(triggerObj));
}
