#include "weapons/dp27/game.h"

#include "core/parts/root_detail.h"
#include "engine/scene/footprint.h"

COMPONENT(DP27GameCtrl);

COMPONENT(dp27Penal);
COMPONENT(dp27BipodClasp);
COMPONENT(dp27Bipod);

void dp27BipodClasp::describe(Legs& legs) {
    constexpr float kSwing = 360;
    legs.leg(open).named("open").pose(fromAngle).spring(Spring::turnTo(fromAngle, kSwing));
    legs.leg(shut).named("shut").pose(toAngle).spring(Spring::turnTo(toAngle, kSwing));
    const Condition isShutting([this] { return mayShut() && !waits; }, "both legs must be folded");
    legs.go(open, shut).anyPush().when(isShutting).sound(soundClose);
    legs.go(shut, open).anyPush().when(!isShutting).sound(soundOpen);
}

void dp27BipodClasp::afterOnAllAttach() {
    waits = beginsOpen;
    beginOn(mayShut() && !waits ? shut : open);
}

void dp27BipodClasp::afterOnUpdate() {
    waits &= mayShut();
    DetailFixed::afterOnUpdate();
}

void dp27Bipod::afterOnUpdate() {
    RailPart::afterOnUpdate();
    const auto lowest = [](const FoldingLeg* leg) { return snugBounds(*leg->object).min.y; };
    game->rootDetail->makeRoomFor(lowest(leftLeg) < lowest(rightLeg) ? *leftLeg : *rightLeg);
}

void DP27GameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeOrder();
    describeBipod();

    const Condition isShut = is(boltCarrierFixator, dp27BoltCarrierFixator::shut);
    boltCarrierObj->canLeave = off(gripObj) && !isShut;
    // A hand leads it forward off the sear where no spring does.
    boltCarrierObj->isFree = !isSearInPlace() || (held(boltCarrierObj) && !isShut);
    boltCarrierObj->gas = [this] { return in(pistonObj)() ? gasTubeObj->drive() : 0; };
    boltCarrierObj->sprungWhen = in(recoilObj) && in(pistonObj) && isShut;
    boltCarrierObj->firesWhen = in(barrelObj) && in(boltObj);
    BulletEmmiterObj->feedsWhen = in(boltObj);
    BulletEmmiterObj->chambersWhen = in(barrelObj);
}

// The sear comes away with the trigger housing.
Condition DP27GameCtrl::isSearInPlace() const {
    constexpr float kStillHolds = 0.1f;
    return in(gripObj) &&
           Condition(
               [this] {
                   return gripObj->getInCurrentBoundsPercentPosition(gripObj->AttachedBounds) < kStillHolds;
               },
               "the trigger housing must be home");
}

void DP27GameCtrl::describeSteps() {
    const Condition isCarrierIn = is(boltCarrierObj, {dp27BoltCarrier::inside, dp27BoltCarrier::onSear});
    const Condition isOpen = !is(boltCarrierFixator, dp27BoltCarrierFixator::shut);
    comesApart({magazineObj, barrelObj, gripObj, gripLockObj, boltObj, boltLockerRObj, boltLockerLObj,
                firepinObj, recoilObj, boltCarrierFixator, pistonObj, arrestorObj, gasAdjustorObj, gasTubeObj,
                bipodObj, bipodLockObj});
    assembled.push_back(isCarrierIn);
    stripped.push_back(off(boltCarrierObj));

    detachingSteps.step("pan off").clip("dp27_disMag").by(off(magazineObj));
    detachingSteps.step("barrel out").clip("dp27_disBarrel").by(off(barrelObj));
    detachingSteps.step("trigger housing off")
        .clip("dp27_disGrip")
        .by(off(gripObj))
        .wants({off(gripLockObj)});
    detachingSteps.step("carrier out").clip("dp27_disBoltCarrier").by(off(boltCarrierObj)).wants({isOpen});
    detachingSteps.step("bolt off").clip("dp27_disBolt").by(off(boltObj));
    detachingSteps.step("firing pin out")
        .clip("dp27_disFirepin")
        .by(off(firepinObj))
        .wants({off(boltLockerRObj), off(boltLockerLObj)});
    detachingSteps.step("sleeve off")
        .clip("dp27_disSpring")
        .by(off(boltCarrierFixator))
        .wants({off(pistonObj), off(recoilObj)});
    detachingSteps.step("flash hider off").clip("dp27_disArrestor").by(off(arrestorObj));
    detachingSteps.step("gas tube off").clip("dp27_disGas").by(off(gasTubeObj)).wants({off(gasAdjustorObj)});
    detachingSteps.step("bipod off").clip("dp27_disBipods").by(off(bipodObj)).wants({off(bipodLockObj)});

    attachingSteps.step("bipod on").clip("dp27_assBipods").by({in(bipodLockObj), in(bipodObj)});
    attachingSteps.step("gas tube on").clip("dp27_assGas").by({in(gasAdjustorObj), in(gasTubeObj)});
    attachingSteps.step("flash hider on").clip("dp27_assArrestor").by(in(arrestorObj));
    attachingSteps.step("spring held by the piston")
        .clip("dp27_assSpring")
        .by({in(pistonObj), off(boltCarrierObj)})
        .wants({in(recoilObj), !in(boltCarrierFixator)});
    attachingSteps.step("flaps on")
        .clip("dp27_assFirepin")
        .by({in(boltLockerRObj), in(boltLockerLObj), !off(firepinObj)});
    attachingSteps.step("bolt on").clip("dp27_assBolt").by({in(boltObj), in(firepinObj)});
    attachingSteps.step("carrier in")
        .clip("dp27_assBoltCarrier")
        .by(in(boltCarrierFixator))
        .wants({isCarrierIn});
    attachingSteps.step("trigger housing on").clip("dp27_assGrip").by(in(gripLockObj)).wants({in(gripObj)});
    attachingSteps.step("barrel in").clip("dp27_assBarrel").by(in(barrelObj));
    attachingSteps.step("pan on").clip("dp27_assMag").by(in(magazineObj));
}

void DP27GameCtrl::describeTouch() {
    const Condition isFireback = boltCarrierObj->drivenBack();
    const Condition isClosed([this] { return boltCarrierObj->isClosed(); }, "the bolt is closed");
    const Condition isCarrierOff = off(boltCarrierObj);
    bar(gasTubeObj, in(gasTubeObj) && (!off(gasAdjustorObj) || isFireback));
    bar(gripObj, in(gripObj) && !off(gripLockObj));
    bar(triggerObj, off(gripObj));
    bar(pistonObj, in(pistonObj) && !isCarrierOff);
    bar(recoilObj, in(recoilObj) && in(pistonObj));
    bar(boltCarrierFixator, !off(boltCarrierFixator) && ((!isCarrierOff && !isClosed) ||
                                                         (isCarrierOff && (in(pistonObj) || in(recoilObj)))));
    bar(bipodObj, in(bipodObj) && !off(bipodLockObj));
    bar(dustCoverObj, !off(magazineObj));
    bar(boltObj, in(boltObj) && !isCarrierOff);
    bar(firepinObj, in(firepinObj) && (in(boltObj) || in(boltLockerRObj) || in(boltLockerLObj)));
    bar(boltLockerRObj, in(boltLockerRObj) && (in(boltObj) || held(boltLockerLObj)));
    bar(boltLockerLObj, in(boltLockerLObj) && (in(boltObj) || held(boltLockerRObj)));
    bar(boltCarrierObj, isFireback);
    // The tutorial wants the barrel out first, wherever a hand takes it.
    const Condition isBarrelFirst = in(barrelObj) && Condition([this] { return gameMode == tutorial_detach; },
                                                               "the tutorial takes it apart");
    for (DetailController* onBarrel :
         std::initializer_list<DetailController*>{arrestorObj, gasAdjustorObj, bipodLockObj})
        bar(onBarrel, isBarrelFirst);
}

// What has to be on, or off, before a part goes on.
void DP27GameCtrl::describeOrder() {
    // Closed, the carrier's piston stands in the gas tube, and keeps the barrel from turning.
    const Condition isBlocked(
        [this] {
            constexpr float kClear = 0.2f;
            return boltCarrierObj->isInside() && boltCarrierObj->getOpenPercent() < kClear &&
                   in(gasTubeObj)();
        },
        "the carrier must be drawn back");
    barrelObj->way().also(TurnedPart::locked, TurnedPart::onRail).when(!isBlocked);
    barrelObj->way().also(TurnedPart::onRail, TurnedPart::locked).when(!isBlocked);
    bar(barrelLockObj, off(barrelObj) || isBlocked);
    // Its setting is changed only in the locked barrel, with the piston out of it.
    static constexpr float kHome = 0;
    gasTubeObj->way()
        .also(dp27GasTube::seated)
        .rearStop(kHome, !off(barrelObj) && (isBlocked || !in(barrelObj)));

    constexpr int loose = DetailDetachable::loose;
    gasAdjustorObj->goesOn().when(in(gasTubeObj));
    pistonObj->goesOn().when(off(boltCarrierObj));
    recoilObj->goesOn().when(off(boltCarrierObj) && off(pistonObj) && !off(boltCarrierFixator));
    boltCarrierFixator->canSlide = off(boltCarrierObj) && off(pistonObj) && off(recoilObj);
    boltObj->goesOn().when(in(firepinObj) && in(boltLockerRObj) && in(boltLockerLObj));
    firepinObj->goesOn().when(off(boltObj) && off(boltLockerRObj) && off(boltLockerLObj));
    for (LockingFlap* flap : {boltLockerRObj, boltLockerLObj})
        flap->goesOn().when(in(firepinObj));
    gripObj->goesOn().when(is(boltCarrierObj, dp27BoltCarrier::inside));
    gripLockObj->goesOn().when(in(gripObj));
    bipodLockObj->goesOn().when(in(bipodObj) && !held(bipodObj));
    magazineObj->goesOn().then([this] {
        if (dustCoverObj->state != SlidingSwitch::off) dustCoverObj->way().take(SlidingSwitch::off);
    });
    // Nothing holds a pan that is let go over its seat.
    magazineObj->way().go(BoxMagazine::unlatched, loose).onRelease();
}

void DP27GameCtrl::describeBipod() {
    const auto isFolded = [](const FoldingLeg* leg) {
        constexpr float kNearly = 0.05f;
        return Question([leg] { return leg->getFromToAnglePercentRotation(1) < kNearly; }) && !held(leg);
    };
    fixatorObj->mayShut = isFolded(bipodLObj) && isFolded(bipodRObj);
    const Condition isSlippingOff([this] { return bipodObj->travelled() > bipodObj->slipsOffFrom; },
                                  "it has slipped off");
    upperObj->mayShut = in(bipodObj) && !held(bipodObj) && !isSlippingOff;
}
