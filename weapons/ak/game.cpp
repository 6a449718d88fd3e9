#include "weapons/ak/game.h"

COMPONENT(AKGameController);

void AKGameController::describe() {
    describeSteps();
    describeTouch();

    ramrodObj->liesUnder(bayonetObj);
    bayonetObj->goesOn().when(!is(ramrodObj, CleaningRod::drawn));
    // A tube that is not home stands in the lever's way.
    gasTubeLockObj->stopAt(gasTubeLockObj->toAngle, !in(gasTubeObj) && !off(gasTubeObj));
    selectorObj->stopAt(selectorObj->autoAngle,
                        {[this] { return slideObj->isDrawnBack(); }, "the bolt carrier is drawn back"});
    BulletEmmiterObj->feedsWhen = hammerObj->strikesWhen = in(boltObj);
}

void AKGameController::describeSteps() {
    comesApart({magObj, penalObj, ramrodObj, coverObj, recoilObj, slideObj, boltObj, gasTubeObj});
    assembled.push_back(in(gasTubeLockObj));

    detachingSteps.step("magazine out")
        .clip("ak_dis1")
        .by(off(magObj))
        .wants({is(BulletFiredObj, BulletFired::unfired), is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared")
        .clip("ak_dis2")
        .by(is(hammerObj, SearedHammer::free))
        .wants({is(BulletEmmiterObj, BulletEmmiter::emmited)});
    detachingSteps.step("cleaning kit and rod out")
        .clip("ak_dis3")
        .by({off(penalObj), off(ramrodObj)})
        .wants({any(hammerObj), any(gasTubeLockObj)});
    detachingSteps.step("cover and spring off").clip("ak_dis4").by(off(recoilObj)).wants({off(coverObj)});
    detachingSteps.step("carrier and bolt out").clip("ak_dis5").by(off(boltObj)).wants({off(slideObj)});
    detachingSteps.step("gas tube off").clip("ak_dis6").by(off(gasTubeObj));

    attachingSteps.step("gas tube on")
        .clip("ak_ass1")
        .by(in(gasTubeLockObj))
        .wants({is(BulletFiredObj, BulletFired::unfired), is(BulletEmmiterObj, BulletEmmiter::emmited),
                in(gasTubeObj)});
    attachingSteps.step("carrier and bolt in").clip("ak_ass2").by(in(slideObj)).wants({in(boltObj)});
    attachingSteps.step("spring and cover on").clip("ak_ass3").by(in(coverObj)).wants({in(recoilObj)});
    attachingSteps.step("on safe")
        .clip("ak_ass4")
        .by(is(selectorObj, FireSelector::safe))
        .wants({is(hammerObj, SearedHammer::free)});
    attachingSteps.step("cleaning kit and rod in")
        .clip("ak_ass5")
        .by({in(penalObj), in(ramrodObj)})
        .wants({any(hammerObj)});
    attachingSteps.step("magazine in").clip("ak_ass6").by(in(magObj));
}

void AKGameController::describeTouch() {
    const Condition isCarrierBack([this] { return slideObj->isDrawnBack(); });
    bar(gasTubeLockObj, !in(gasTubeLockObj) && !off(gasTubeObj) && !in(gasTubeObj));
    bar(recoilObj, !off(recoilObj) && (!off(coverObj) || isCarrierBack));
    bar(coverObj, in(coverObj) && isCarrierBack);
    bar(selectorObj, held(triggerObj));
    bar(triggerObj, held(selectorObj));
}
