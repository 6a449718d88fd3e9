#include "weapons/ak107/game.h"

#include "core/parts/root_detail.h"

COMPONENT(ak107GameCtrl);

void ak107GameCtrl::describe() {
    describeSteps();
    describeTouch();

    selectorObj->stopAt(selectorObj->autoAngle, slideObj->drawnBack());
    BulletEmmiterObj->feedsWhen = hammerObj->strikesWhen = in(boltObj);
    stockObj->way().also(SideFoldingStock::folded, SideFoldingStock::swinging).then([this] {
        caseObj->jolt(unfoldingJolt);
    });

    const Condition isBlockLying = in(counterSlideBlockObj) || off(counterSlideBlockObj);
    coverBackObj->way()
        .also(ReceiverCover::closed, ReceiverCover::lifted)
        .when(is(coverLockObj, LockLever::open));
    coverBackObj->goesOn().when(isBlockLying && (in(coverFrontObj) || off(coverFrontObj)));
    coverFrontObj->way().also(HingedPart::closed, HingedPart::lifted).when(off(coverBackObj));
    coverFrontObj->liesUnder(coverBackObj);
    coverFrontObj->goesOn().when(isBlockLying);
    // The spring lies under the block, and lifts that on its way in.
    recoilObj->way().also(RecoilRod::seated, RecoilRod::lifted).when(!in(counterSlideBlockObj));
    recoilObj->goesOn().when(off(coverFrontObj) || off(counterSlideBlockObj)).then([this] {
        Legs& block = counterSlideBlockObj->way();
        if (in(counterSlideBlockObj)()) block.take(HingedPart::lifted);
    });
}

void ak107GameCtrl::describeSteps() {
    comesApart({magObj, caseObj, ramrodObj, dtkObj, coverBackObj, coverFrontObj, counterSlideBlockObj,
                recoilObj, slideObj, boltObj});
    assembled.push_back(is(coverLockObj, LockLever::locked));
    stripped.push_back(is(coverLockObj, LockLever::open));

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor), any(coverLockObj)});
    detachingSteps.step("chamber cleared").by(is(hammerObj, SearedHammer::free)).wants({isChamberEmpty});
    detachingSteps.step("cleaning kit, rod and brake off")
        .by({off(caseObj), off(ramrodObj), off(dtkObj)})
        .wants({any(hammerObj)});
    detachingSteps.step("covers off").by(off(coverFrontObj)).wants({off(coverBackObj)});
    detachingSteps.step("counter-slide and spring out").by({off(counterSlideBlockObj), off(recoilObj)});
    detachingSteps.step("carrier and bolt out").by(off(boltObj)).wants({off(slideObj)});

    attachingSteps.step("carrier and bolt in")
        .by({in(slideObj), in(boltObj)})
        .wants({isUnfired, isChamberEmpty});
    attachingSteps.step("spring and counter-slide in").by({in(counterSlideBlockObj), in(recoilObj)});
    attachingSteps.step("covers on")
        .by(is(coverLockObj, LockLever::locked))
        .wants({in(coverFrontObj), in(coverBackObj)});
    attachingSteps.step("on safe")
        .by(is(selectorObj, FireSelector::safe))
        .wants({is(hammerObj, SearedHammer::free)});
    attachingSteps.step("cleaning kit, rod and brake on")
        .by({in(caseObj), in(ramrodObj), in(dtkObj)})
        .wants({any(hammerObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void ak107GameCtrl::describeTouch() {
    const Condition isCarrierBack = slideObj->drawnBack();
    const Condition isStockUnderneath = is(stockObj, SideFoldingStock::folded) && !isTurnedOver;
    bar(stockObj, isStockUnderneath || !isFiringGame);
    bar(caseObj, !off(caseObj) && is(stockObj, SideFoldingStock::swinging));
    bar(coverLockObj, !in(coverBackObj));
    bar(coverBackObj, in(coverBackObj) && (isCarrierBack || !is(coverLockObj, LockLever::open)));
    bar(counterSlideBlockObj, !off(counterSlideBlockObj) && (!off(coverBackObj) || !off(coverFrontObj)));
    bar(counterSlideBlockObj, {[this] { return counterSlideBlockObj->isFlying(); }, "it flies"});
    bar(recoilObj, !off(recoilObj) && (!off(coverBackObj) || in(counterSlideBlockObj) || isCarrierBack));
    bar(dtkObj, {[this] { return dtkObj->isFlying(); }, "it flies"});
    bar(selectorObj, held(triggerObj));
    bar(triggerObj, held(selectorObj));
}
