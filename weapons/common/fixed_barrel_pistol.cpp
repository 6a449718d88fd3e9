/*
 * Ties the parts of a pistol with a tipping slide to each other by conditions, and lists the steps
 * that take it apart and put it together. `describe` lays out the steps first, then says which
 * part holds, frees or bars which. `keepSafe` amends those steps by their names, so it has to come
 * after `describe`, and a renamed step must be renamed there too.
 */
#include "weapons/common/fixed_barrel_pistol.h"

void FixedBarrelPistol::describe() {
    describeSteps();

    const Condition isSafe = is(safetyObj, FireSelector::safe);
    // With the safety on, the hammer is neither caught when cocked nor able to strike when it
    // falls.
    hammerObj->catchesWhen = hammerObj->strikesWhen = !isSafe;
    triggerObj->safeWhen = isSafe;
    // The same spring closes the slide and pushes it off, so without it the slide does neither.
    slideObj->sprungWhen = slideObj->pushedOffWhen = in(recoilObj);
    slideObj->canTip = is(triggerGuardObj, TriggerGuard::opened);
    slideObj->way().also(TippingSlide::inside).rearStop(slideObj->safetyStop, isSafe);
    recoilObj->liesUnder(slideObj);
    // One that sits only half on the barrel keeps the slide off.
    slideObj->goesOn().when(in(recoilObj) || off(recoilObj));

    const Condition isFiring = slideObj->drivenBack();
    bar(slideObj, isFiring);
    bar(triggerGuardObj, isFiring);
    bar(hammerObj, is(slideObj, TippingSlide::tipping));
    bar(safetyObj, {[this] { return !slideObj->isOnFirePosition(); }, "the slide is drawn back"});
}

void FixedBarrelPistol::describeSteps() {
    comesApart({magObj, slideObj, recoilObj});
    assembled.push_back(in(triggerGuardObj));

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    // The guard has to be opened before the slide can tip, so this step is done only once it is
    // shut again.
    detachingSteps.step("slide off").by({off(slideObj), in(triggerGuardObj)});
    detachingSteps.step("spring off").by(off(recoilObj));

    attachingSteps.step("spring on").by(in(recoilObj));
    attachingSteps.step("slide on").by(in(slideObj));
    attachingSteps.step("magazine in").by(in(magObj));
}

void FixedBarrelPistol::keepSafe() {
    const Condition isSafe = is(safetyObj, FireSelector::safe);
    assembled.push_back(isSafe);
    stripped.push_back(!isSafe);
    // Its rear goes down onto the frame only over a hammer that is out of its way.
    slideObj->way()
        .also(TippingSlide::slidingOff, TippingSlide::tipping)
        .when(is(hammerObj, DoubleActionHammer::onSear));

    detachingSteps.also("chamber cleared").wants({any(safetyObj)});
    attachingSteps.also("spring on").wants({isChamberEmpty, any(safetyObj)});
    attachingSteps.also("slide on").by({in(slideObj), in(triggerGuardObj)});
    // The order becomes spring on, slide on, safety on, magazine in.
    attachingSteps.before("magazine in", "safety on").by(isSafe);
}
