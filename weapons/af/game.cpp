#include "weapons/af/game.h"

#include <cmath>

COMPONENT(afGameCtrl);

void afGameCtrl::describe() {
    describeAction();
    describeFurniture();
    describeSteps();
    describeTouch();
}

void afGameCtrl::describeAction() {
    const Condition isClipIn = !off(clip1Obj) || !off(clip2Obj);
    const Condition isPushedUp(
        [this] {
            const Vec3 push = slideObj->getLocalMoveDirection();
            return slideObj->touchedDown && push.z > std::abs(push.x);
        },
        "a hand must push it up");
    coverObj->isPinned = is(coverLockObj, LockLever::locked);
    coverObj->goesOn().when(in(slideObj));
    recoilObj->liesUnder(coverObj);
    recoilObj->goesOn().when(in(slideObj));
    slideObj->canLeave = off(coverObj) && off(recoilObj);
    slideObj->sprungWhen = in(recoilObj) && !off(coverObj);  // the spring rests against the cover
    triggerObj->safeWhen = is(safetyObj, SafetyLever::on);

    // The hand that has drawn the bolt back catches it there with a push upwards, which without the cover
    // lifts it out. A clip keeps it there, too.
    slideStopObj->raisedByHandWhen = held(slideStopObj) || (isPushedUp && !off(coverObj));
    slideStopObj->liftedWhen = isClipIn;
    slideObj->way().also(CoveredSlide::inside).frontStop(clipInWay, isClipIn);
    clip1Obj->goesIn = clip2Obj->goesIn = {
        [this] { return !slideObj->isInside() || slideObj->isHeldOpen || slideObj->isBehindSlideStop(); },
        "the bolt must be open"};
}

void afGameCtrl::describeFurniture() {
    constexpr float kFallsShut = 180;
    static constexpr float kHalf = 0.5f;
    const Condition isBarrelBack([this] { return barrelObj->isBack(); }, "the barrel must be on its stop");
    for (LockingFlap* lock : {slideLockRObj, slideLockLObj})
        lock->goesOn().when(in(barrelObj) && isBarrelBack);
    slideLocksCoverObj->goesOn().when(in(slideLockRObj) && off(woodObj));
    woodObj->goesOn().when(in(barrelObj) && in(slideLockRObj) &&
                           (in(slideLocksCoverObj) || off(slideLocksCoverObj)));
    triggerCoverObj->way().also(HingedPart::closed, HingedPart::lifted).when(off(screwObj));
    triggerCoverObj->way()
        .also(HingedPart::lifted)
        .spring(Spring::turnTo(triggerCoverObj->toAngle, kFallsShut));
    triggerCoverObj->goesOn().when(in(woodObj));
    // The lever of the safety leans on it.
    triggerCoverObj->way().also(HingedPart::lifted, HingedPart::comingOff).then([this] {
        safetyObj->way().take(SafetyLever::off);
    });
    screwObj->goesOn().when(in(triggerCoverObj) && !held(triggerCoverObj));
    magObj->goesOn().when(in(triggerCoverObj) && !held(triggerCoverObj));
    barrelCoverObj->way().also(RailPart::inside).rearStop(kHalf, !isBarrelBack);
    barrelCoverObj->way().also(RailPart::inside, DetailDetachable::loose).when(off(ringBackObj));
    barrelCoverObj->goesOn().when(in(woodObj));
    ringBackObj->liesUnder(ringFrontObj);
    ringBackObj->goesOn().when(in(barrelCoverObj));
    ringFrontObj->liesUnder(ramrodObj);
    ringFrontObj->goesOn().when(in(ringBackObj));
    ramrodObj->goesOn().when(in(ringFrontObj));
}

void afGameCtrl::describeSteps() {
    comesApart({magObj, coverObj, recoilObj, slideObj, ramrodObj, ringFrontObj, ringBackObj, barrelCoverObj,
                screwObj, triggerCoverObj, woodObj, slideLocksCoverObj, slideLockRObj, barrelObj});
    assembled.push_back(is(coverLockObj, LockLever::locked));

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({is(BulletEmmiterObj, BulletEmmiter::zatvor), any(coverLockObj)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("cleaning rod out").by(off(ramrodObj));
    detachingSteps.step("cover, spring and bolt out")
        .by({off(recoilObj), off(slideObj)})
        .wants({off(coverObj)});
    detachingSteps.step("out of the stock")
        .by(off(woodObj))
        .wants(
            {off(ringFrontObj), off(ringBackObj), off(barrelCoverObj), off(screwObj), off(triggerCoverObj)});
    detachingSteps.step("barrel out")
        .by({off(slideObj), off(barrelObj)})
        .wants({off(slideLocksCoverObj), off(slideLockRObj)});

    attachingSteps.step("barrel locked")
        .by(in(slideLocksCoverObj))
        .wants({isChamberEmpty, in(slideLockRObj), in(barrelObj)});
    attachingSteps.step("in the stock")
        .by({in(ringFrontObj), in(screwObj)})
        .wants({in(ringBackObj), in(barrelCoverObj), in(triggerCoverObj), in(woodObj)});
    attachingSteps.step("bolt, spring and cover in")
        .by(is(coverLockObj, LockLever::locked))
        .wants({in(coverObj), in(slideObj), in(recoilObj)});
    attachingSteps.step("cleaning rod in").by(in(ramrodObj));
    attachingSteps.step("magazine in").by(in(magObj));
}

void afGameCtrl::describeTouch() {
    const Condition isFireback = slideObj->drivenBack();
    const Condition isBarrelBack([this] { return barrelObj->isBack(); }, "the barrel is on its stop");
    const Condition isGuardOpen = off(triggerCoverObj) || (off(screwObj) && off(magObj));
    bar(ringFrontObj, held(ringBackObj));
    bar(triggerCoverObj, in(triggerCoverObj) && (!off(magObj) || !off(screwObj)));
    bar(woodObj, !off(woodObj) && (!off(triggerCoverObj) || !off(ringBackObj) || !off(barrelCoverObj)));
    bar(barrelCoverObj, in(barrelCoverObj) && !off(ringBackObj));
    bar(coverLockObj, !in(coverObj));
    bar(coverObj, in(coverObj) && is(coverLockObj, LockLever::locked));
    bar(slideLocksCoverObj, !off(slideLocksCoverObj) && !off(woodObj));
    for (LockingFlap* lock : {slideLockRObj, slideLockLObj})
        bar(lock, !off(lock) && (!off(slideLocksCoverObj) || !isBarrelBack || !off(woodObj)));
    bar(barrelObj, !off(barrelObj) && (!off(slideLockRObj) || isBarrelBack));
    bar(triggerObj, off(slideObj) || isGuardOpen);
    bar(safetyObj, held(triggerObj) || isGuardOpen);
    bar(selectorObj, held(triggerObj) || isGuardOpen);
    bar(slideObj, in(slideObj) && (isFireback || held(slideStopObj)));
    bar(slideStopObj, held(slideObj));
}
