#include "weapons/ak12/game.h"

#include "core/parts/root_detail.h"
#include "engine/scene/scene.h"

COMPONENT(ak12GameCtrl);

void ak12GameCtrl::describe() {
    describeSteps();
    describeTouch();

    selectorObj->stopAt(selectorObj->autoAngle, boltCarrierObj->drawnBack());
    BulletEmmiterObj->feedsWhen = hammerObj->strikesWhen = in(boltObj);
    caseObj->way().also(RailPart::inside).spring(Spring::toStart(1).when([this] {
        return caseObj->travelled() < nearlyIn;
    }));
    caseObj->goesOn().when(
        {[this] { return stockRubberObj->isClearOfCase(); }, "the butt plate must be out of its way"});
    opticsObj->goesOn().when(in(coverObj));
}

void ak12GameCtrl::describeSteps() {
    const Condition isPadOpen =
        is(stockRubberObj, {ak12StockRubber::lowered, ak12StockRubber::raised, DetailDetachable::loose});
    const Condition isCoverLocked = is(coverLockObj, ak12CoverLock::closed);
    comesApart(
        {magObj, caseGripObj, caseObj, DTKObj, coverObj, recoilObj, boltCarrierObj, boltObj, gasTubeCapObj});
    assembled.insert(assembled.end(), {in(stockRubberObj), isCoverLocked});
    stripped.insert(stripped.end(), {isPadOpen, is(coverLockObj, ak12CoverLock::open)});

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(is(hammerObj, SearedHammer::free)).wants({isChamberEmpty});
    detachingSteps.step("cleaning kits and brake off")
        .by({off(caseObj), off(caseGripObj), off(DTKObj), isPadOpen})
        .wants({any(hammerObj)});
    detachingSteps.step("cover and spring off")
        .by(off(recoilObj))
        .wants({off(coverObj), is(coverLockObj, ak12CoverLock::open)});
    detachingSteps.step("carrier and bolt out").by(off(boltObj)).wants({off(boltCarrierObj)});
    detachingSteps.step("gas tube open").by(off(gasTubeCapObj));

    attachingSteps.step("gas tube closed").by(in(gasTubeCapObj)).wants({isUnfired, isChamberEmpty});
    attachingSteps.step("carrier and bolt in").by(in(boltCarrierObj)).wants({in(boltObj)});
    attachingSteps.step("spring and cover on").by(isCoverLocked).wants({in(coverObj), in(recoilObj)});
    attachingSteps.step("on safe")
        .by(is(selectorObj, FireSelector::safe))
        .wants({is(hammerObj, SearedHammer::free)});
    attachingSteps.step("cleaning kits and brake on")
        .by({in(caseObj), in(caseGripObj), in(DTKObj), in(stockRubberObj)})
        .wants({any(hammerObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void ak12GameCtrl::describeTouch() {
    const Condition isCarrierBack = boltCarrierObj->drawnBack();
    // A stock that swings, or on which the rifle lies.
    const Condition isStockInWay =
        is(stockObj, SideFoldingStock::swinging) || (is(stockObj, SideFoldingStock::folded) && !isTurnedOver);
    stockRubberObj->goesOn().when(!isStockInWay);
    caseObj->goesOn().when(!isStockInWay);
    bar(caseObj,
        !off(caseObj) && (isStockInWay || !Condition([this] { return stockRubberObj->isClearOfCase(); },
                                                     "the butt pad must be clear of it")));
    bar(stockRubberObj, !off(stockRubberObj) && isStockInWay);
    bar(stockLeverObj, !isFiringGame || isStockInWay);
    bar(stockPlasticObj, !isFiringGame || (is(stockObj, SideFoldingStock::folded) && isStockInWay));
    bar(stockObj, !isFiringGame || (is(stockObj, SideFoldingStock::folded) && isStockInWay));
    bar(coverObj, in(coverObj) && (isCarrierBack || !is(coverLockObj, ak12CoverLock::open)));
    bar(coverLockObj, is(coverLockObj, ak12CoverLock::open) && !in(coverObj));
    bar(recoilObj, !off(recoilObj) && (!off(coverObj) || isCarrierBack));
    bar(gasTubeCapObj, {[this] { return gasTubeCapObj->isFlying(); }, "it flies"});
    bar(DTKObj, {[this] { return DTKObj->isFlying(); }, "it flies"});
    bar(selectorObj, held(triggerObj));
    bar(triggerObj, held(selectorObj));
}
