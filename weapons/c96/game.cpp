#include "weapons/c96/game.h"

COMPONENT(c96Safety);
COMPONENT(c96GameCtrl);

void c96GameCtrl::describe() {
    describeGrip();
    describeBolt();
    describeFireControl();
    describeSteps();
}

void c96GameCtrl::describeGrip() {
    static constexpr float kGives = 0.2f;  // a hammer that is down blocks the catch
    const Condition isCocked = is(hammerObj, DoubleActionHammer::onSear);
    gripLockObj->way().also(ReleaseButton::out, ReleaseButton::pressed).when(isCocked);
    gripLockObj->way().also(ReleaseButton::out).rearStop(kGives, !isCocked);
    gripObj->way().also(LatchedPart::unlatched).rearStop(gripObj->unlatchedAt, !off(magObj));
    gripObj->goesOn().when(off(magObj)).when(in(lockFrameObj));
    bar(gripObj, in(gripObj));
    bar(gripLockObj, in(gripObj) && held(hammerObj));
    magObj->goesOn().when(in(gripObj));

    lockFrameObj->liesUnder(gripObj);
    lockFrameObj->goesOn()
        .when(in(lockingBlockObj))
        .when(in(boltObj))
        .when(in(boltKeyObj))
        .when(in(firingPinObj))
        .when(off(clipObj));
    lockingBlockObj->liesUnder(lockFrameObj);
}

void c96GameCtrl::describeBolt() {
    const Condition isFiring = barrelObj->drivenBack() || boltObj->drivenBack();
    const Condition isStripped = off(gripObj) && off(lockFrameObj);
    barrelObj->locks(*boltObj);
    boltObj->canLeave = off(boltKeyObj);
    boltObj->sprungWhen = in(recoilSpringObj) && !off(boltKeyObj);
    bar(boltObj, isFiring || (!off(boltObj) && !in(gripObj) && !off(lockFrameObj)));
    bar(firingPinObj, !off(firingPinObj) && !isStripped);
    bar(boltKeyObj, !off(boltKeyObj) && !isStripped);
    boltKeyObj->liesUnder(firingPinObj);
    boltKeyObj->goesOn().when(in(boltObj));
    recoilSpringObj->liesUnder(boltKeyObj);
    recoilSpringObj->liesUnder(firingPinObj);

    slideStopObj->holdsWhen = in(gripObj) || in(clipObj);
    slideStopObj->liftedWhen = in(clipObj);
    slideStopObj->raisedByHandWhen = never;
    BulletEmmiterObj->feedsWhen = in(gripObj);
    clipObj->goesIn = isFiringGame && in(gripObj) && in(boltObj) &&
                      Condition([this] { return BulletEmmiterObj->isBoltBehind(); }, "the bolt must be open");
}

void c96GameCtrl::describeFireControl() {
    const Condition isReady = in(gripObj) && in(lockFrameObj);
    hammerObj->strikesWhen = is(safetyObj, c96Safety::fire) && in(firingPinObj);
    hammerObj->heldUp = [this] {
        return safetyObj->state == c96Safety::safe ? safetyObj->liftedAngle.y : 0.0f;
    };
    triggerObj->connectedWhen = isReady;
    triggerObj->safeWhen = !is(safetyObj, c96Safety::fire);
    bar(triggerObj, !in(gripObj));
    bar(hammerObj, !isReady);
    bar(safetyObj, !isReady);
}

void c96GameCtrl::describeSteps() {
    comesApart(
        {magObj, gripObj, lockFrameObj, lockingBlockObj, firingPinObj, boltKeyObj, recoilSpringObj, boltObj});

    detachingSteps.step("magazine out").clip("c96_disMag").by(off(magObj)).wants({isUnfired});
    detachingSteps.step("chamber cleared").clip("c96_disCheck").by(isChamberEmpty);
    detachingSteps.step("grip off").clip("c96_disGrip").by(off(gripObj)).wants({any(BulletFiredObj)});
    detachingSteps.step("locking block off")
        .clip("c96_disInnerBlock")
        .by(off(lockingBlockObj))
        .wants({off(lockFrameObj)});
    detachingSteps.step("firing pin out").clip("c96_disFirepin").by(off(firingPinObj));
    detachingSteps.step("key out").clip("c96_disBoltBlock").by(off(boltKeyObj));
    detachingSteps.step("bolt out").clip("c96_disBolt").by({off(boltObj), off(recoilSpringObj)});

    attachingSteps.step("bolt in")
        .clip("c96_assBolt")
        .by({in(boltObj), in(recoilSpringObj)})
        .wants({isChamberEmpty});
    attachingSteps.step("key in").clip("c96_assBoltLock").by(in(boltKeyObj));
    attachingSteps.step("firing pin in").clip("c96_assFirepin").by(in(firingPinObj));
    attachingSteps.step("lock frame in")
        .clip("c96_assInnerBlock")
        .by(in(lockFrameObj))
        .wants({in(lockingBlockObj)});
    attachingSteps.step("grip on").clip("c96_assGrip").by(in(gripObj));
    attachingSteps.step("magazine in").clip("c96_assMag").by(in(magObj));
}
