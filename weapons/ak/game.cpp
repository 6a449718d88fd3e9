#include "weapons/ak/game.h"

COMPONENT(AKGameController);

void AKGameController::describe() {
    describeSteps();
    describeTouch();

    ramrodObj->liesUnder(bayonetObj);
    bayonetObj->goesOn().when(!is(ramrodObj, CleaningRod::drawn));
    // A tube that is not home stands in the lever's way.
    gasTubeLockObj->stopAt(gasTubeLockObj->toAngle, !in(gasTubeObj) && !off(gasTubeObj));
    selectorObj->stopAt(selectorObj->autoAngle, slideObj->drawnBack());
    BulletEmmiterObj->feedsWhen = hammerObj->strikesWhen = in(boltObj);
}

void AKGameController::describeSteps() {
    comesApart({magObj, penalObj, ramrodObj, coverObj, recoilObj, slideObj, boltObj, gasTubeObj});
    assembled.push_back(in(gasTubeLockObj));

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(is(hammerObj, SearedHammer::free)).wants({isChamberEmpty});
    detachingSteps.step("cleaning kit and rod out")
        .by({off(penalObj), off(ramrodObj)})
        .wants({any(hammerObj), any(gasTubeLockObj)});
    detachingSteps.step("cover and spring off").by(off(recoilObj)).wants({off(coverObj)});
    detachingSteps.step("carrier and bolt out").by(off(boltObj)).wants({off(slideObj)});
    detachingSteps.step("gas tube off").by(off(gasTubeObj));

    attachingSteps.step("gas tube on")
        .by(in(gasTubeLockObj))
        .wants({isUnfired, isChamberEmpty, in(gasTubeObj)});
    attachingSteps.step("carrier and bolt in").by(in(slideObj)).wants({in(boltObj)});
    attachingSteps.step("spring and cover on").by(in(coverObj)).wants({in(recoilObj)});
    attachingSteps.step("on safe")
        .by(is(selectorObj, FireSelector::safe))
        .wants({is(hammerObj, SearedHammer::free)});
    attachingSteps.step("cleaning kit and rod in").by({in(penalObj), in(ramrodObj)}).wants({any(hammerObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void AKGameController::describeTouch() {
    const Condition isCarrierBack = slideObj->drawnBack();
    bar(gasTubeLockObj, !in(gasTubeLockObj) && !off(gasTubeObj) && !in(gasTubeObj));
    bar(recoilObj, !off(recoilObj) && (!off(coverObj) || isCarrierBack));
    bar(coverObj, in(coverObj) && isCarrierBack);
    bar(selectorObj, held(triggerObj));
    bar(triggerObj, held(selectorObj));
}
