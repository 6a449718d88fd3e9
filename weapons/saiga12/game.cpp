/*
 * Tells the framework how the parts of this gun depend on one another. describe() first lets four
 * helpers add the strip and assembly steps, the hammer, the stock and the rules of touch, then
 * links chamber, carrier and selector itself. What is handed over are conditions and lambdas that
 * read the parts' phases when they are asked, so the same rule follows a part as it moves. Steps
 * tell what counts as done, stops limit a travel, and bars keep a part out of the hand.
 */
#include "weapons/saiga12/game.h"

#include "core/parts/root_detail.h"

COMPONENT(saiga12GameCtrl);

void saiga12GameCtrl::describe() {
    describeSteps();
    describeHammer();
    describeStock();
    describeTouch();
    BulletEmmiterObj->feedsWhen = in(boltObj);
    // A bare carrier is refused, which is why the assembly step for the carrier also wants
    // in(boltObj).
    boltCarrierObj->goesOn().when(in(boltObj));
    selectorObj->stopAt(selectorObj->singleAngle, boltCarrierObj->drawnBack());
}

void saiga12GameCtrl::describeSteps() {
    comesApart({magObj, caseObj, coverObj, recoilObj, boltCarrierObj, boltObj, gasRegulatorObj, pistonObj});

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    // Stands after the magazine because a carrier drawn with the magazine in could chamber another
    // round.
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("cleaning kit out").by(off(caseObj));
    detachingSteps.step("cover off").by(off(coverObj));
    detachingSteps.step("spring out").by(off(recoilObj));
    detachingSteps.step("carrier and bolt out").by(off(boltObj)).wants({off(boltCarrierObj)});
    detachingSteps.step("gas piston out").by(off(pistonObj)).wants({off(gasRegulatorObj)});

    // The regulator closes the piston in, so it ends the step and the piston has to be there
    // before it.
    attachingSteps.step("gas piston in")
        .by(in(gasRegulatorObj))
        .wants({isUnfired, isChamberEmpty, in(pistonObj)});
    attachingSteps.step("carrier and bolt in").by(in(boltCarrierObj)).wants({in(boltObj)});
    attachingSteps.step("spring in").by(in(recoilObj));
    attachingSteps.step("cover on").by(in(coverObj));
    attachingSteps.step("cleaning kit in").by(in(caseObj));
    attachingSteps.step("magazine in").by(in(magObj));
}

// Let go with the carrier out, the hammer stands in its way until a finger cocks it again.
void saiga12GameCtrl::describeHammer() {
    static constexpr float kClearance = 0.02f;
    const Condition isDown = is(hammerObj, SearedHammer::free);
    // The clearance keeps a carrier that rests against the hammer from counting as above it. With
    // hammerInWay at 0.2 the limit is 0.18: a carrier stopped at 0.2 leaves the hammer alone, one
    // at 0.1 holds it up.
    const auto isUnderCarrier = [this] {
        return boltCarrierObj->AttachedPhase == LiftedCarrier::lifted ||
               (boltCarrierObj->AttachedPhase == LiftedCarrier::comingOut &&
                boltCarrierObj->way().progress() < hammerInWay - kClearance);
    };
    hammerObj->strikesWhen = in(boltObj);
    hammerObj->heldUp = [this, isUnderCarrier] { return isUnderCarrier() ? hammerObj->toAngle.y : 0; };
    boltCarrierObj->way().also(LiftedCarrier::comingOut).frontStop(hammerInWay, isDown);
    const Condition isInReach =
        off(coverObj) && isDown &&
        (off(boltCarrierObj) ||
         Condition([this] { return boltCarrierObj->isOnFirePosition(); }, "the slide must be closed"));
    // Cocking ends isDown and with it isInReach, so without the held() exception the bar would
    // fall on the hammer in the middle of the thumb's pull.
    bar(hammerObj, !isInReach && !held(hammerObj));
}

void saiga12GameCtrl::describeStock() {
    // Each blocks the other, which leaves one order: selector to safe before folding, stock fully
    // unfolded before the selector leaves safe.
    stockObj->stopAt(AngleBlockedBySafety, !is(selectorObj, FireSelector::safe));
    selectorObj->stopAt(AngleBlockedByStock, !is(stockObj, SideFoldingStock::unfolded));
    stockObj->way().also(SideFoldingStock::folded, SideFoldingStock::swinging).then([this] {
        caseObj->jolt(unfoldingJolt);
    });
    bar(stockObj, !isFiringGame);
    bar(stockObj, is(stockObj, SideFoldingStock::folded) && !isTurnedOver);
}

void saiga12GameCtrl::describeTouch() {
    const Condition isCarrierBack = boltCarrierObj->drawnBack();
    bar(pistonObj, (!off(pistonObj) && !off(gasRegulatorObj)) ||
                       Condition([this] { return pistonObj->isOnFire; }, "a shot drives it"));
    // The lambda copies the pointer, since it is called after the loop variable is gone.
    for (DetailDetachable* part : std::initializer_list<DetailDetachable*>{pistonObj, gasRegulatorObj})
        bar(part, {[part] { return part->isFlying(); }, "it flies"});
    // The bar ends once the spring is off, so the cover and the carrier matter here for taking it
    // out, not for putting it in.
    bar(recoilObj, !off(recoilObj) && (!off(coverObj) || isCarrierBack));
    bar(boltCarrierObj, in(boltCarrierObj) && held(recoilObj) && !off(recoilObj));
    bar(coverObj, in(coverObj) && isCarrierBack);
    bar(selectorObj, held(triggerObj));
    bar(triggerObj, held(selectorObj));
}
