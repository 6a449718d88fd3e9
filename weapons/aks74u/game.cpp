#include "weapons/aks74u/game.h"

#include "core/parts/root_detail.h"

COMPONENT(aks74uGameCtrl);

void aks74uGameCtrl::describe() {
    describeSteps();
    describeTouch();

    SelectorObj->stopAt(SelectorObj->autoAngle, SlideObj->drawnBack());
    BulletEmmiterObj->feedsWhen = HammerObj->strikesWhen = in(BoltObj);

    // The sight stands over the cover, and in the way of the stock.
    CoverObj->way().also(ReceiverCover::closed, ReceiverCover::lifted).when(off(OpticsObj));
    OpticsObj->goesOn().when(in(CoverObj) && !is(ButtstockObj, SideFoldingStock::folded) &&
                             !held(ButtstockObj));
    ButtstockObj->stopAt(ButtstockObj->blockByOpticsAngle, !off(OpticsObj));
}

void aks74uGameCtrl::describeSteps() {
    comesApart({MagObj, CoverObj, RecoilObj, SlideObj, BoltObj, GasTubeObj});
    assembled.push_back(in(ArrestorObj) || in(PBS4Obj));
    stripped.insert(stripped.end(), {off(ArrestorObj), off(PBS4Obj)});

    detachingSteps.step("magazine out")
        .by(off(MagObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor), in(ArrestorObj)});
    detachingSteps.step("chamber cleared").by(is(HammerObj, SearedHammer::free)).wants({isChamberEmpty});
    detachingSteps.step("booster off").by(off(ArrestorObj)).wants({any(HammerObj)});
    detachingSteps.step("spring out").by(off(RecoilObj)).wants({off(CoverObj)});
    detachingSteps.step("carrier and bolt out").by(off(BoltObj)).wants({off(SlideObj)});
    detachingSteps.step("gas tube off").by(off(GasTubeObj));

    attachingSteps.step("gas tube on").by(in(GasTubeObj)).wants({isUnfired, isChamberEmpty});
    attachingSteps.step("carrier and bolt in").by(in(SlideObj)).wants({in(BoltObj)});
    attachingSteps.step("spring in, cover shut").by(in(CoverObj)).wants({in(RecoilObj)});
    attachingSteps.step("on safe")
        .by(is(SelectorObj, FireSelector::safe))
        .wants({is(HammerObj, SearedHammer::free)});
    attachingSteps.step("booster on").by(in(ArrestorObj)).wants({any(HammerObj)});
    attachingSteps.step("magazine in").by(in(MagObj));
}

void aks74uGameCtrl::describeTouch() {
    const Condition isCarrierBack = SlideObj->drawnBack();
    const Condition isCarrierLifted = is(SlideObj, {LiftedCarrier::lifted, LiftedCarrier::comingOut});
    bar(RecoilObj, !off(RecoilObj) && (in(CoverObj) || held(CoverObj) || isCarrierBack));
    bar(CoverObj, (in(CoverObj) && isCarrierBack) || isCarrierLifted);
    bar(SelectorObj, held(TriggerObj));
    bar(TriggerObj, held(SelectorObj));
    bar(ButtstockObj, !isFiringGame || (is(ButtstockObj, SideFoldingStock::folded) && !isTurnedOver));
}
