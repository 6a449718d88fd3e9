#include "weapons/m82/game.h"

COMPONENT(m82GameCtrl);

void m82GameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeAction();
    describeOrder();
    describeUpper();
}

void m82GameCtrl::describeSteps() {
    comesApart({pinRearObj, pinFrontObj, magObj, bipodLockObj, bipodRootObj, upperObj, slideObj, recoilObj});

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("upper off")
        .by(off(upperObj))
        .wants({off(pinRearObj), off(pinFrontObj), any(BulletFiredObj)});
    detachingSteps.step("carrier out").by(off(slideObj));
    detachingSteps.step("recoil spring out").by(off(recoilObj));
    detachingSteps.step("bipod off").by(off(bipodRootObj)).wants({off(bipodLockObj)});

    attachingSteps.step("bipod pinned").by(in(bipodLockObj)).wants({in(bipodRootObj), isChamberEmpty});
    attachingSteps.step("recoil spring in").by(in(recoilObj));
    attachingSteps.step("carrier in").by(in(slideObj));
    attachingSteps.step("upper pinned").by({in(pinRearObj), in(pinFrontObj)}).wants({in(upperObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void m82GameCtrl::describeTouch() {
    const Condition isDriven = barrelObj->drivenBack() || slideObj->drivenBack();
    bar(bipodLockObj, held(bipodRootObj));
    bar(bipodRootObj, held(bipodLockObj) || (in(bipodRootObj) && in(bipodLockObj)));
    bar(recoilObj, !off(recoilObj) && (!off(slideObj) || !off(upperObj)));
    bar(barrelObj, isDriven || is(BulletEmmiterObj, BulletEmmiter::magazin));
    bar(slideObj, isDriven);
    // The leg that is folded back lies over it.
    bar(pinFrontObj, in(pinFrontObj) && in(bipodRootObj) && is(bipodLegR, FoldingLeg::folded));
    for (DetailController* part :
         std::initializer_list<DetailController*>{opticsObj, handBaseObj, handLeverObj})
        bar(part, !isFiringGame);
}

void m82GameCtrl::describeAction() {
    const Condition isClosed = in(upperObj);
    slideObj->sprungWhen = in(recoilObj);
    barrelObj->reachesAction = isClosed;
    strikerObj->openness = [this] { return slideObj->isInside() ? slideObj->getOpenPercent() : 0.0f; };
    strikerObj->strikesWhen =
        isClosed && Condition([this] { return slideObj->isOnFirePosition(); }, "the slide must be closed");
    triggerObj->safeWhen = is(safetyObj, SafetyLever::on);
    BulletEmmiterObj->chambersWhen = isClosed;
    // It lies over to the side that is up, whatever it is on: else that would rest on it. On edge it stays
    // where it is, for as it swings over it rocks the base.
    handLeverObj->swingsOut = [this] {
        constexpr float kOnEdge = 0.3f;
        return handBaseObj->object->up().y < (handLeverObj->travelled() > 0.5f ? kOnEdge : -kOnEdge);
    };
}

void m82GameCtrl::describeOrder() {
    const Condition isUpperOff = off(upperObj);
    const auto isHalfOut = [](const DetailDetachable* part) { return !off(part) && !in(part); };
    bipodLockObj->goesOn().when(in(bipodRootObj) && !held(bipodRootObj));
    // Its legs are what one takes hold of: pulled down by one of them, it comes off.
    for (FoldingLeg* leg : {bipodLegR, bipodLegL}) {
        leg->way()
            .go(FoldingLeg::spread, FoldingLeg::spread)
            .held()
            .push(-DetailController::Z)
            .when(off(bipodLockObj))
            .passTo(bipodRootObj);
    }
    recoilObj->goesOn().when(isUpperOff && off(slideObj));
    slideObj->canLeave = isUpperOff;
    slideObj->goesOn().when(!isHalfOut(recoilObj));
    upperObj->goesOn().when(!isHalfOut(slideObj) && !isHalfOut(recoilObj));
    for (WorkingPin* pin : {pinRearObj, pinFrontObj})
        pin->goesOn().when(in(upperObj) && !held(upperObj));
}

// The bolt carrier has to be drawn back out of the barrel; then the upper half can be lifted. One hand does
// both: drawn back and up, the carrier hands it over. A shot with the pins out opens it, too.
void m82GameCtrl::describeUpper() {
    constexpr float kClearOfBarrel = 0.3f;
    constexpr float kOpensAtOnce = 0.2f;
    constexpr float kFallsShut = 0.1f;
    const Condition isUnpinned = off(pinRearObj) && off(pinFrontObj);
    const Condition isClearOfBolt =
        off(slideObj) ||
        Condition([this] { return slideObj->getOpenPercent() > kClearOfBarrel; }, "the bolt is drawn back");
    const Condition isFree = isUnpinned && isClearOfBolt && isChamberEmpty;
    bar(upperObj, in(upperObj) && !isFree);

    Legs& upper = upperObj->way();
    upper.also(HingedReceiver::closed, HingedReceiver::open).placed(kOpensAtOnce);
    upper.also(HingedReceiver::open).fallingHome();
    upper.go(HingedReceiver::open, HingedReceiver::closed)
        .notHeld()
        .anyPush()
        .below(kFallsShut)
        .placed(0)
        .sound(upperObj->soundClose);
    // On the table it lies straight.
    upper.also(HingedReceiver::loose).pose(upperObj->fromAngle);

    const auto open = [this] { upperObj->way().take(HingedReceiver::open); };
    const Condition isLifted(
        [this] { return slideObj->isLedTo(slideObj->object->parent()->rotation() * DetailController::Z); },
        "it is lifted");
    Legs& carrier = slideObj->way();
    carrier.go(LiftedSlide::inside, LiftedSlide::inside)
        .held()
        .push(DetailController::Z)
        .when(in(upperObj) && isFree && isLifted)
        .then(open)
        .passTo(upperObj);
    carrier.go(LiftedSlide::inside, LiftedSlide::inside)
        .notHeld()
        .anyPush()
        .when(in(upperObj) && isUnpinned && isClearOfBolt && slideObj->drivenBack())
        .then(open);

    // Who takes hold of the barrel when the upper half is open, or off, has that in hand.
    barrelObj->way()
        .go(RecoilingBarrel::seated, RecoilingBarrel::seated)
        .held()
        .anyPush()
        .when(!in(upperObj))
        .passTo(upperObj);
}
