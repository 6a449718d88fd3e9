#include "weapons/pp91kedr/game.h"

COMPONENT(pp91kedr_GameCtrl);

void pp91kedr_GameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeAction();
    describeOrder();
}

void pp91kedr_GameCtrl::describeSteps() {
    comesApart({magObj, coverObj, recoilObj, slideObj, triggerAssemblyObj});
    assembled.push_back(!off(selectorObj));
    stripped.push_back(off(selectorObj));

    detachingSteps.step("magazine out").by(off(magObj)).wants({is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("cover off").by(off(coverObj)).wants({any(selectorObj)});
    detachingSteps.step("spring out").by(off(recoilObj));
    detachingSteps.step("bolt out").by(off(slideObj));
    detachingSteps.step("trigger group out").by(off(triggerAssemblyObj)).wants({off(selectorObj)});

    attachingSteps.step("trigger group pinned")
        .by(!off(selectorObj))
        .wants({in(triggerAssemblyObj), isChamberEmpty});
    attachingSteps.step("bolt in").by(in(slideObj));
    attachingSteps.step("spring in").by(in(recoilObj));
    attachingSteps.step("cover shut").by(in(coverObj));
    attachingSteps.step("magazine in").by(in(magObj));
}

void pp91kedr_GameCtrl::describeTouch() {
    const Condition isStockOut = in(stockObj);
    const Condition isFireback = slideObj->drivenBack();
    const auto isHalfOut = [](const DetailDetachable* part) { return !off(part) && !in(part); };
    bar(stockObj, isHalfOut(coverObj) || isHalfOut(recoilObj) || isHalfOut(triggerAssemblyObj) ||
                      isHalfOut(slideObj) || !isFiringGame);
    const Condition isStockFolded = is(stockObj, FoldingStock::folded);
    stockButtonObj->isCaught = isStockFolded;
    bar(stockButtonObj, !isStockFolded || !isFiringGame);
    bar(coverObj, in(coverObj) && !held(coverObj));
    bar(coverLockObj, !in(coverObj) || !isStockOut);
    bar(recoilObj, !off(recoilObj) && (!off(coverObj) || !isStockOut));
    bar(slideObj, !off(slideObj) && (isHalfOut(recoilObj) || isFireback));
    const Condition isGroupFree = off(selectorObj) && off(slideObj) && off(coverObj) && isStockOut;
    bar(triggerAssemblyObj, !off(triggerAssemblyObj) && !isGroupFree);
    bar(groupHoldObj, !isGroupFree);
    bar(triggerObj, !in(triggerAssemblyObj) || isGroupFree);
}

void pp91kedr_GameCtrl::describeAction() {
    slideObj->sprungWhen = in(recoilObj);
    hammerObj->isExposed = !in(triggerAssemblyObj);
    selectorObj->isCovered = !off(coverObj);

    // An empty magazine and the selector on safe lift the slide stop. In front of a closed bolt it keeps that
    // shut; a bolt that stands over it keeps the selector off safe.
    const Condition isBeforeStop(
        [this] {
            constexpr float kTouching = 0.01f;
            return slideObj->isWorking() && slideObj->getOpenPercent() < slideObj->safeStop + kTouching;
        },
        "the bolt is closed");
    const Condition isAllSpent(
        [this] {
            return BulletEmmiterObj->isSourceEmpty() && BulletEmmiterObj->state == BulletEmmiter::emmited;
        },
        "all cartridges are spent");
    const Condition isSafe = is(selectorObj, PinSelector::safe);
    slideStopObj->liftedWhen = isSafe || (isAllSpent && isBeforeStop);
    // Where nothing lifts it any more it drops at once.
    const Condition isStopRaised(
        [this, isLifted = isSafe || isAllSpent] { return slideStopObj->isRaised() && isLifted(); },
        "the bolt stop is raised");
    slideObj->way().also(LiftedSlide::inside).rearStop(slideObj->safeStop, isStopRaised);
    selectorObj->isBoltInWay = {[this] {
                                    return slideObj->isWorking() &&
                                           slideObj->getOpenPercent() > slideObj->safeStop &&
                                           !slideObj->isBehindSlideStop();
                                },
                                "the bolt is drawn back"};
}

// What goes in lies under what goes in after it, and the stock lies over all of it when it is folded.
void pp91kedr_GameCtrl::describeOrder() {
    const Condition isStockOut = in(stockObj);
    const Condition isOpen = off(coverObj) && isStockOut;
    const Condition isBoltClosed([this] { return slideObj->getOpenPercent() < 0.1f; }, "the bolt is closed");

    Legs& group = triggerAssemblyObj->way();
    triggerAssemblyObj->goesOn().when(isOpen && off(slideObj));
    selectorObj->goesOn().when(off(coverObj) && in(triggerAssemblyObj));

    Legs& bolt = slideObj->way();
    slideObj->canLeave = isOpen;
    bolt.also(LiftedSlide::inside, LiftedSlide::lifting).when(off(recoilObj));
    slideObj->goesOn().when(!is(triggerAssemblyObj, HingedPart::comingOff));

    Legs& spring = recoilObj->way();
    constexpr float kFallsBack = 180;  // degrees for each second
    spring.also(HingedPart::closed, HingedPart::lifted).when(isBoltClosed);
    spring.also(HingedPart::lifted).spring(Spring::turnTo(recoilObj->toAngle, kFallsBack));
    recoilObj->goesOn().when(isOpen && isBoltClosed);

    coverObj->goesOn()
        .when(isStockOut && !is(selectorObj, PinSelector::comingOut) &&
              !is(triggerAssemblyObj, HingedPart::comingOff))
        .when(in(recoilObj) || off(recoilObj));

    // What was left half in is pushed home by what goes on over it.
    group.go(HingedPart::lifted, HingedPart::closed)
        .anyPush()
        .when(!off(slideObj) || !off(coverObj))
        .placed(1);
    bolt.go(LiftedSlide::lifting, LiftedSlide::inside).anyPush().when(!off(coverObj)).placed(1);
}
