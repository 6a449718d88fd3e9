#include "weapons/vector/game.h"

#include "core/parts/root_detail.h"

COMPONENT(vectorGameCtrl);

void vectorGameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeOrder();
    describeStock();

    boltObj->sprungWhen = in(recoilObj);
    chargingLeverObj->swingsOut = held(boltPusherObj);
    triggerObj->safeWhen = is(safetyObj, SafetyLever::on);
    hammerObj->isExposed = !in(upperObj);
    hammerObj->strikesWhen = !off(recoilObj);
    // Out of its seat it takes up no recoil, and the bolt stays shut. The shot that drives it out goes on.
    boltObj->gas = [this, isSeated = in(recoilObj)] {
        return isSeated() || boltObj->isFireback ? 1.0f : 0.0f;
    };
    slideStopObj->liftedWhen = held(slideStopOnBtnObj);
}

Condition vectorGameCtrl::isPinned(const std::vector<int>& holes) const {
    return is(pin0Obj, holes) || is(pin1Obj, holes) || is(pin2Obj, holes) || is(pin3Obj, holes);
}

void vectorGameCtrl::describeSteps() {
    comesApart({magObj, upperObj, recoilObj, boltObj});
    std::vector<Condition> areAllIn;
    std::vector<Condition> anywhere;
    for (const WorkingPin* pin : pins()) {
        areAllIn.push_back(!off(pin));
        anywhere.push_back(any(pin));
        stripped.push_back(off(pin));
    }
    assembled.insert(assembled.end(), areAllIn.begin(), areAllIn.end());
    const auto withPins = [](const std::vector<Condition>& more, std::vector<Condition> wanted) {
        wanted.insert(wanted.end(), more.begin(), more.end());
        return wanted;
    };

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("receiver off").by(off(upperObj)).wants(anywhere);
    detachingSteps.step("bolt out").by(off(boltObj)).wants({off(recoilObj)});

    attachingSteps.step("recoil assembly pinned")
        .by(isPinned({underBlock}))
        .wants(withPins(anywhere, {isUnfired, isChamberEmpty, in(boltObj), in(recoilObj)}));
    // The last pin does it, but not one that goes under the block: that belongs to the step before.
    const Condition isLastIn = !off(pin0Obj) && !off(pin1Obj) && !off(pin2Obj) && !off(pin3Obj);
    attachingSteps.step("receiver pinned")
        .by({isPinned({front, middle, rear}), isLastIn})
        .wants(withPins(areAllIn, {in(upperObj)}));
    attachingSteps.step("magazine in").by(in(magObj));
}

void vectorGameCtrl::describeTouch() {
    const Condition isFireback = boltObj->drivenBack();
    const Condition isUpperOff = !in(upperObj);
    bar(upperObj, !off(upperObj) && isPinned({front, middle, rear}));
    bar(recoilObj, !off(recoilObj) && (isPinned({rear, underBlock}) || isFireback));
    bar(boltObj, isFireback);
    bar(boltPusherObj, isFireback);
    for (DetailController* part : std::initializer_list<DetailController*>{triggerObj, safetyObj, selectorObj,
                                                                           sightFrontObj, sightRearObj})
        bar(part, isUpperOff);
    bar(pinStockObj, !isFiringGame || (!off(pinStockObj) && isUpperOff));
    bar(nutObj, !isFiringGame);
    bar(caseObj, !isFiringGame);
    bar(slideStopOffBtnObj, {[this] { return !boltObj->isHeldOpen; }, "the bolt is not held open"});
}

void vectorGameCtrl::describeOrder() {
    for (WorkingPin* pin : pins()) {
        pin->goesOn(front).when(in(upperObj));
        pin->goesOn(middle).when(in(upperObj));
        pin->goesOn(rear).when(in(upperObj) && in(recoilObj));
        pin->goesOn(underBlock).when(in(recoilObj));
    }

    // Without the recoil assembly the bolt slides shut by itself, but weakly.
    boltObj->canLeave = off(upperObj) && off(recoilObj);
    boltObj->way().also(LiftedSlide::inside).spring(Spring::toStart(0.5f).when(!in(recoilObj)));
    upperObj->goesOn().when(!is(boltObj, LiftedSlide::lifting));

    // Its block goes in under the ribs of a closed bolt. When no pin holds it, a bolt that is drawn back, or
    // driven by a shot, presses it out of its seat.
    constexpr float kPressedOut = 0.75f;
    recoilObj->goesOn()
        .when(in(boltObj))
        .when(Condition([this] { return boltObj->getOpenPercent() < 0.1f; }, "the bolt must be closed"));
    recoilObj->way()
        .go(LatchedPart::latched, LatchedPart::unlatched)
        .anyPush()
        .when(!isPinned({rear, underBlock}) &&
              Condition([this] { return boltObj->getOpenPercent() > kPressedOut; }, "the bolt is drawn back"))
        .placed(recoilObj->unlatchedAt)
        .sound(recoilObj->soundClipOut1);
}

void vectorGameCtrl::describeStock() {
    using Stock = SideFoldingStock;
    const Condition isOnGun = in(upperObj);
    Legs& way = stockObj->way();
    way.also(Stock::unfolded, Stock::swinging).when(isOnGun && in(pinStockObj));
    way.also(Stock::unfolded, Stock::comingOff).when(isOnGun && off(pinStockObj));
    way.also(Stock::folded, Stock::swinging).when(isOnGun);
    pinStockObj->goesOn().when(!off(stockObj) && !is(stockObj, Stock::comingOff));
    // Whoever takes hold of it when the receiver is off, or coming off, has that. Folded it would lie under a
    // receiver on the table: it swings open.
    for (const int phase : {Stock::unfolded, Stock::folded})
        way.go(phase, phase).held().anyPush().when(!isOnGun).passTo(upperObj);
    way.go(Stock::folded, Stock::swinging).notHeld().anyPush().when(off(upperObj)).placed(0.9f);
    stockObj->stopAt(stockObj->toAngle, off(upperObj));
}
