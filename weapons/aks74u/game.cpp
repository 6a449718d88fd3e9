#include "weapons/aks74u/game.h"

#include "core/parts/root_detail.h"

COMPONENT(aks74uGameCtrl);

void aks74uGameCtrl::describe() {
    describeSteps();
    describeTouch();

    SelectorObj->stopAt(SelectorObj->autoAngle, [this] { return SlideObj->isDrawnBack(); });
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
        .clip("aks74u_dis1")
        .by(off(MagObj))
        .wants({is(BulletFiredObj, BulletFired::unfired), is(BulletEmmiterObj, BulletEmmiter::zatvor),
                in(ArrestorObj)});
    detachingSteps.step("chamber cleared")
        .clip("aks74u_dis2")
        .by(is(HammerObj, SearedHammer::free))
        .wants({is(BulletEmmiterObj, BulletEmmiter::emmited)});
    detachingSteps.step("booster off").clip("aks74u_dis3").by(off(ArrestorObj)).wants({any(HammerObj)});
    detachingSteps.step("spring out").clip("aks74u_dis4").by(off(RecoilObj)).wants({off(CoverObj)});
    detachingSteps.step("carrier and bolt out").clip("aks74u_dis5").by(off(BoltObj)).wants({off(SlideObj)});
    detachingSteps.step("gas tube off").clip("aks74u_dis6").by(off(GasTubeObj));

    attachingSteps.step("gas tube on")
        .clip("aks74u_ass1")
        .by(in(GasTubeObj))
        .wants({is(BulletFiredObj, BulletFired::unfired), is(BulletEmmiterObj, BulletEmmiter::emmited)});
    attachingSteps.step("carrier and bolt in").clip("aks74u_ass2").by(in(SlideObj)).wants({in(BoltObj)});
    attachingSteps.step("spring in, cover shut").clip("aks74u_ass3").by(in(CoverObj)).wants({in(RecoilObj)});
    attachingSteps.step("on safe")
        .clip("aks74u_ass4")
        .by(is(SelectorObj, FireSelector::safe))
        .wants({is(HammerObj, SearedHammer::free)});
    attachingSteps.step("booster on").clip("aks74u_ass5").by(in(ArrestorObj)).wants({any(HammerObj)});
    attachingSteps.step("magazine in").clip("aks74u_ass6").by(in(MagObj));
}

void aks74uGameCtrl::describeTouch() {
    const Condition isCarrierBack([this] { return SlideObj->isDrawnBack(); });
    const Condition isCarrierLifted = is(SlideObj, {LiftedCarrier::lifted, LiftedCarrier::comingOut});
    bar(RecoilObj, !off(RecoilObj) && (in(CoverObj) || held(CoverObj) || isCarrierBack));
    bar(CoverObj, (in(CoverObj) && isCarrierBack) || isCarrierLifted);
    bar(SelectorObj, held(TriggerObj));
    bar(TriggerObj, held(SelectorObj));
    bar(ButtstockObj, [this] {
        const bool isUnderneath =
            ButtstockObj->AttachedPhase == SideFoldingStock::folded && !rootDetail->isFlipped;
        return !isFiringGame() || isUnderneath;
    });
}
