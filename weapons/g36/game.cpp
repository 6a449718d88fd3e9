#include "weapons/g36/game.h"

#include "core/parts/root_detail.h"

COMPONENT(g36GameCtrl);

void g36GameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeFurniture();
    describeAction();
}

Condition g36GameCtrl::isPinned(Hole hole) const {
    return is(PinObj1, hole) || is(PinObj2, hole) || is(PinObj3, hole);
}

void g36GameCtrl::describeFurniture() {
    const Condition isUnfolded = is(buttstockObj, SideFoldingStock::unfolded);
    const Condition mayPark = isUnfolded && isFiringGame;
    for (WorkingPin* pin : pins()) {
        Legs& way = pin->way();
        pin->goesOn(rear).when(in(gripObj) && in(recoilObj));
        pin->goesOn(front).when(in(gripObj) && in(magHousingObj));
        pin->goesOn(inHandguard).when(in(handguardObj));
        for (const Hole store : {store1, store2, store3, store4}) {
            way.also(store).on(buttstockObj->object);
            pin->goesOn(store).when(mayPark);
        }
    }
    magHousingObj->isLetGo = !isPinned(front);
    magazineObj->way().also(BoxMagazine::unlatched).tilting(1, magazineObj->fromAngle, magazineObj->toAngle);
    magazineObj->goesOn().when(in(magHousingObj));
    handguardObj->goesOn().when(!is(opRodObj, GasRod::comingOut) && !is(pistonObj, GasPiston::comingOut));
    opRodObj->liesUnder(handguardObj);
}

void g36GameCtrl::describeAction() {
    const Condition isUnfolded = is(buttstockObj, SideFoldingStock::unfolded);
    pistonObj->isUncovered = off(handguardObj) && !in(opRodObj);
    recoilObj->isPinned = isUnfolded || isPinned(rear);
    recoilObj->goesOn().when(in(slideObj));
    slideObj->canLeave = !isUnfolded;
    slideObj->sprungWhen = !off(recoilObj);
    slideObj->goesOn().when(carrierGroup().isReady());
    carrierGroup().describeOrder();
    handlerObj->swingsOut = held(slideObj) && in(slideObj) && in(recoilObj);
    BulletEmmiterObj->feedsWhen = in(boltObj);
    hammerObj->strikesWhen = in(strikerObj) && in(gripObj);
    hammerObj->isExposed = !in(gripObj) || !in(slideObj);
}

void g36GameCtrl::describeSteps() {
    comesApart({magazineObj, magHousingObj, gripObj, recoilObj, slideObj, boltObj, boltPinObj, strikerObj,
                strikerPinObj, handguardObj, pistonObj, opRodObj});
    std::vector<Condition> areIn, areOut, areAnywhere;
    for (WorkingPin* pin : pins()) {
        areIn.push_back(is(pin, {rear, front, inHandguard}));
        areOut.push_back(!areIn.back());
        areAnywhere.push_back(any(pin));
    }
    assembled.insert(assembled.end(), areIn.begin(), areIn.end());
    stripped.insert(stripped.end(), areOut.begin(), areOut.end());

    detachingSteps.step("magazine out").clip("g36Dis_mag").by(off(magazineObj)).wants({isUnfired});
    detachingSteps.step("chamber cleared").clip("g36Dis_check").by(isChamberEmpty);
    detachingSteps.step("grip and magazine housing off")
        .clip("g36Dis_lower")
        .by({off(gripObj), off(magHousingObj)})
        .wants(areAnywhere);
    detachingSteps.step("recoil spring out").clip("g36Dis_recoil").by(off(recoilObj));
    detachingSteps.step("carrier out").clip("g36Dis_slide").by(off(slideObj));
    detachingSteps.step("bolt out")
        .clip("g36Dis_bolt")
        .by(off(boltObj))
        .wants({off(boltPinObj), off(strikerObj), off(strikerPinObj)});
    detachingSteps.step("handguard off").clip("g36Dis_handguard").by(off(handguardObj));
    detachingSteps.step("gas piston out")
        .clip("g36Dis_gas")
        .by({off(pistonObj), off(opRodObj)})
        .wants(areOut);

    const Condition isHandguardPinned = isPinned(inHandguard);
    attachingSteps.step("gas piston in")
        .clip("g36Ass_gas")
        .by({in(opRodObj), in(pistonObj)})
        .wants({isUnfired, isChamberEmpty});
    attachingSteps.step("handguard pinned")
        .clip("g36Ass_handguard")
        .by(isHandguardPinned)
        .wants({in(handguardObj), areAnywhere[0], areAnywhere[1], areAnywhere[2]});
    attachingSteps.step("bolt in")
        .clip("g36Ass_bolt")
        .by(in(strikerPinObj))
        .wants({in(boltObj), in(boltPinObj), in(strikerObj), isHandguardPinned});
    attachingSteps.step("carrier in").clip("g36Ass_slide").by(in(slideObj)).wants({isHandguardPinned});
    attachingSteps.step("recoil spring in")
        .clip("g36Ass_recoil")
        .by(in(recoilObj))
        .wants({isHandguardPinned});
    attachingSteps.step("grip and magazine housing pinned")
        .clip("g36Ass_lower")
        .by({isPinned(rear), isPinned(front)})
        .wants({in(gripObj), in(magHousingObj), areIn[0], areIn[1], areIn[2]});
    attachingSteps.step("magazine in").clip("g36Ass_mag").by(in(magazineObj));
}

void g36GameCtrl::describeTouch() {
    const Condition isDriven([this] { return slideObj->isDriven() || pistonObj->isOnFire; },
                             "a shot drives it");
    const Condition isCarrierIn = !off(slideObj);
    bar(buttstockObj, is(recoilObj, g36Recoil::comingOff) || is(slideObj, ThrownCarrier::comingOut) ||
                          (is(buttstockObj, SideFoldingStock::folded) && isTurnedOver));
    buttstockObj->stopAt(stockStop, isTurnedOver);
    bar(handguardObj, in(handguardObj) && isPinned(inHandguard));
    bar(gripObj, in(gripObj) && (isPinned(rear) || isPinned(front)));
    bar(magHousingObj, in(magHousingObj) && (!off(magazineObj) || isPinned(front)));
    bar(opRodObj, !off(opRodObj) && isDriven);
    bar(pistonObj, !off(pistonObj) && (!off(handguardObj) || in(opRodObj) || isDriven));
    bar(recoilObj,
        !off(recoilObj) &&
            (isPinned(rear) || is(buttstockObj, SideFoldingStock::unfolded) || isDriven || held(slideObj) ||
             Condition([this] { return slideObj->isHeldOpen; }, "the bolt is held open")));
    for (const auto& [part, isBarred] : carrierGroup().barred())
        bar(part, isBarred);
    bar(selectorObj, !in(gripObj) || held(triggerObj));
    bar(triggerObj, !in(gripObj) || held(selectorObj));
    bar(slideObj, isCarrierIn && (isDriven || (!off(recoilObj) && held(recoilObj))));
}
