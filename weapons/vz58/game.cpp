#include "weapons/vz58/game.h"

COMPONENT(vz58GameCtrl);
COMPONENT(vz58Trigger);

void vz58GameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeCover();
    describeCarrier();
    describeGasSystem();
}

Condition vz58GameCtrl::isCarrierHome() const {
    return {[this] { return slideObj->isInside() && slideObj->getOpenPercent() < 0.05f; },
            "the bolt carrier must be closed"};
}

// Its springs press it off the weapon as soon as nothing holds it. What a hand brings it presses home before
// it lets go.
void vz58GameCtrl::describeCover() {
    constexpr float kSpringsOpen = 360;
    constexpr float kSpringsOff = 3;
    const Condition isUncocked([this] { return !strikerObj->isHeldBySear(); }, "the striker is cocked");
    Legs& cover = coverObj->way();
    cover.also(HingedPart::closed, HingedPart::lifted)
        .when(is(pinRecoilObj, TakeDownPin::open) && isCarrierHome() && isUncocked);
    const auto cameFrom = [&cover](int leg) {
        return Condition([&cover, leg] { return cover.hasComeFrom(leg); }, "it must come from there");
    };
    cover.also(HingedPart::lifted)
        .spring(Spring::turnTo(coverObj->toAngle, kSpringsOpen).when(cameFrom(HingedPart::comingOff)))
        .spring(Spring::turnTo(coverObj->fromAngle, kSpringsOpen));
    cover.go(HingedPart::lifted, HingedPart::comingOff)
        .notHeld()
        .atStart()
        .anyPush()
        .when(cameFrom(HingedPart::closed))
        .placed(0.1f);
    cover.also(HingedPart::comingOff)
        .spring(Spring::toStart(kSpringsOff).when(cameFrom(DetailDetachable::loose)))
        .spring(Spring::toEnd(kSpringsOff));
    coverObj->goesOn().when(isCarrierHome() && isUncocked);
}

void vz58GameCtrl::describeCarrier() {
    static constexpr float kReceiverEnd = 0.8f;  // so far a hand draws the striker back in the receiver
    constexpr float kClearOfBolt = 0.56f;
    const Condition isCarrierOff = off(slideObj);
    const Condition isStrikerClear =
        off(strikerObj) || Condition([this] { return strikerObj->getAttachedPercent() > kClearOfBolt; },
                                     "the striker must be clear of the bolt");
    slideObj->canLeave = off(coverObj);
    slideObj->sprungWhen = !off(coverObj);
    slideObj->goesOn().when((in(boltObj) || off(boltObj)) && (in(boltLockObj) || off(boltLockObj)));

    boltLockObj->liesUnder(boltObj);
    boltObj->goesOn().when(in(boltLockObj) && isStrikerClear);
    boltObj->way().also(RotatingBolt::inside, RotatingBolt::comingOut).when(isStrikerClear);

    Legs& striker = strikerObj->way();
    striker.also(Striker::inside).rearStop(kReceiverEnd, !isCarrierOff);
    striker.also(Striker::inside, DetailDetachable::loose).beyond(kClearOfBolt).when(isCarrierOff);
    strikerObj->goesOn().when(isCarrierOff);
    strikerObj->sprungWhen = in(coverObj);
    strikerObj->givesToPushWhen = isCarrierHome();
    strikerObj->strikesWhen = in(coverObj) && in(boltObj);
    BulletEmmiterObj->feedsWhen = in(boltObj);
}

void vz58GameCtrl::describeGasSystem() {
    constexpr float kFalls = 180;
    Legs& tube = gasTubeObj->way();
    tube.also(HingedPart::closed, HingedPart::lifted).when(is(pinGasTubeObj, TakeDownPin::open));
    tube.also(HingedPart::lifted).spring(Spring::turnTo(gasTubeObj->toAngle, kFalls).when([&tube] {
        return tube.hasComeFrom(HingedPart::comingOff);
    }));
    gasTubeObj->goesOn().when(in(pistonObj) || off(pistonObj));
    pistonObj->isUncovered = off(gasTubeObj);
    // Pushed back, its head is lifted past the gas block. No hand lifts it quite straight.
    Legs& piston = pistonObj->way();
    piston.also(GasPiston::inside, GasPiston::comingOut)
        .beyond(0.7f)
        .push(DetailController::Z)
        .orDrawnOut()
        .placed(0);
    // Let go on its way it goes on as the hand has led it: home, or out by its spring.
    piston.also(GasPiston::comingOut)
        .tilting(1, pistonObj->fromAngle, pistonObj->toAngle)
        .spring(Spring::toStart(1).when([&piston] { return piston.hasComeFrom(DetailDetachable::loose); }))
        .spring(Spring::toEnd(1));
}

void vz58GameCtrl::describeSteps() {
    comesApart({magObj, coverObj, slideObj, strikerObj, boltObj, boltLockObj, gasTubeObj, pistonObj});
    for (const TakeDownPin* pin : {pinGasTubeObj, pinRecoilObj}) {
        assembled.push_back(in(pin));
        stripped.push_back(is(pin, TakeDownPin::open));
    }

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("cover off").by(off(coverObj)).wants({is(pinRecoilObj, TakeDownPin::open)});
    detachingSteps.step("carrier and bolt out")
        .by({off(slideObj), off(strikerObj), off(boltLockObj)})
        .wants({off(boltObj)});
    detachingSteps.step("gas piston out")
        .by(off(pistonObj))
        .wants({off(gasTubeObj), is(pinGasTubeObj, TakeDownPin::open)});

    attachingSteps.step("gas tube pinned")
        .by({in(pinGasTubeObj), in(pistonObj)})
        .wants({isUnfired, isChamberEmpty, in(gasTubeObj)});
    attachingSteps.step("carrier and bolt in")
        .by({in(slideObj), in(strikerObj), in(boltObj)})
        .wants({in(boltLockObj)});
    attachingSteps.step("cover pinned").by(in(pinRecoilObj)).wants({in(coverObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void vz58GameCtrl::describeTouch() {
    const Condition isFireback = slideObj->drivenBack();
    const Condition isPistonDriven([this] { return pistonObj->isOnFire; }, "the gas drives the piston");
    const Condition isCoverLoose = !in(coverObj) && !off(coverObj);
    bar(pinGasTubeObj, !in(pinGasTubeObj) && !in(gasTubeObj));
    bar(pinRecoilObj, !in(pinRecoilObj) && !in(coverObj));
    bar(pistonObj, !off(pistonObj) && (!off(gasTubeObj) || isPistonDriven));
    bar(slideObj, !off(slideObj) && (isCoverLoose || isFireback));
    bar(strikerObj, !off(strikerObj) && (!off(coverObj) || is(slideObj, LiftedSlide::lifting)));
    bar(selectorObj, held(triggerObj));
    // On safe it gives way a little, and lets go of nothing.
    triggerObj->way().also(Trigger::released, Trigger::pulled).when(!is(selectorObj, FireSelector::safe));
}
