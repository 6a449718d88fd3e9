#include "weapons/mg42/game.h"

COMPONENT(mg42GameCtrl);

void mg42GameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeOrder();
    describeAction();
}

void mg42GameCtrl::describeSteps() {
    const Condition isCarrierIn = is(slideObj, {mg42Slide::inside, mg42Slide::onSear});
    const Condition isDoorShut = is(barrelDoorObj, LockLever::locked);
    comesApart({flashHiderObj, barrelBushingObj, barrelObj, gripObj, gripPinObj, stockObj, bufferObj,
                recoilObj, feedTrayObj, coverObj, coverPinObj, boltObj, boltPusherObj, cockingSlideObj});
    assembled.insert(assembled.end(), {isCarrierIn, isDoorShut, !off(bipodsRootObj)});
    stripped.insert(stripped.end(), {off(slideObj), off(bipodsRootObj)});

    detachingSteps.step("belt out")
        .by(off(beltObj))
        .triedBy(!isUnfired)
        .wants({!off(coverObj), isChamberEmpty, isUnfired});
    detachingSteps.step("chamber seen")
        .by({is(slideObj, mg42Slide::onSear), in(gripObj), is(feedTrayObj, mg42FeedTray::lifted)});
    detachingSteps.step("butt, buffer and spring off")
        .by({off(stockObj), off(recoilObj)})
        .wants({off(bufferObj), isCarrierIn, !off(feedTrayObj), any(BulletFiredObj), any(BulletEmmiterObj)});
    detachingSteps.step("bolt apart").by(off(boltPusherObj)).wants({off(slideObj), off(boltObj)});
    detachingSteps.step("grip and cocking slide off")
        .by({off(gripObj), off(cockingSlideObj)})
        .wants({off(gripPinObj)});
    detachingSteps.step("cover and tray off")
        .by(off(feedTrayObj))
        .wants({off(coverObj), off(coverPinObj), any(barrelDoorObj)});
    detachingSteps.step("barrel out").by({off(barrelBushingObj), off(flashHiderObj)}).wants({off(barrelObj)});
    detachingSteps.step("bipod off").by(off(bipodsRootObj));

    // It fits at the rear as well, but the weapon is put together with it in front.
    const Condition isInFront([this] { return bipodsRootObj->AttachedPhase == mg42BipodsRoot::inFront; },
                              "the bipod must be in front");
    // What belongs to later steps may be on already.
    std::vector<Condition> wantedAtFirst = {isInFront};
    for (const Condition& isOff : stripped)
        wantedAtFirst.push_back(any(isOff.looksAt()));
    attachingSteps.step("bipod on").by(!off(bipodsRootObj)).wants(wantedAtFirst);
    attachingSteps.step("barrel in")
        .by({isDoorShut, in(flashHiderObj), in(barrelObj)})
        .wants({in(barrelBushingObj), in(bipodsRootObj)});
    attachingSteps.step("cover and tray on").by(in(coverPinObj)).wants({!off(coverObj), !off(feedTrayObj)});
    attachingSteps.step("grip and cocking slide on")
        .by({in(gripPinObj), in(cockingSlideObj)})
        .wants({in(gripObj)});
    attachingSteps.step("carrier in").by(!off(slideObj)).wants({in(boltObj), in(boltPusherObj), isUnfired});
    attachingSteps.step("butt, buffer and spring on")
        .by({in(stockObj), in(bufferObj)})
        .wants({in(recoilObj), isCarrierIn});
    attachingSteps.step("cover closed").by(in(coverObj)).wants({in(feedTrayObj)});
}

void mg42GameCtrl::describeTouch() {
    const Condition isRunning([this] { return slideObj->isRunning(); }, "a shot drives it");
    const Condition isCoverShut = in(coverObj);
    const Condition isBeltOn = !off(beltObj);
    const Condition isDoorOpen = is(barrelDoorObj, LockLever::open);
    bar(gripObj, !off(gripObj) && !off(gripPinObj));
    bar(feedTrayObj, !off(feedTrayObj) && (isCoverShut || held(coverPinObj) || isBeltOn));
    bar(coverPinObj, !off(coverPinObj) && (isCoverShut || isBeltOn));
    bar(coverObj, (!off(coverObj) && held(coverPinObj)) || isRunning);
    bar(barrelDoorObj, is(barrelObj, mg42Barrel::comingOut));
    bar(barrelObj, !off(barrelObj) && !isDoorOpen);
    bar(slideObj, (is(slideObj, {mg42Slide::inside, mg42Slide::onSear}) && isCoverShut) || isRunning);
    bar(triggerObj, !in(gripObj));
    bar(safetyObj, !in(gripObj) || !is(slideObj, mg42Slide::onSear));
    bar(cockingSlideObj, isRunning);
    bar(bufferObj, !off(bufferObj) && (isRunning || !off(stockObj)));
    bar(beltObj, isBeltOn && (isCoverShut || held(coverObj)));
    // Off the weapon the bipod is carried as a whole.
    for (DetailController* part : std::initializer_list<DetailController*>{bipodsHeadObj, legLObj, legRObj})
        bar(part, off(bipodsRootObj));
    for (FallingInsert* insert : {gasBoosterObj, boltLockerObj, firingPinObj, ejectorObj, ejectorBarObj})
        bar(insert, in(insert));
}

// What has to be on, or off, before a part goes on or comes off.
void mg42GameCtrl::describeOrder() {
    constexpr int loose = DetailDetachable::loose;
    coverObj->way()
        .also(FeedCover::closed, FeedCover::lifted)
        .when(Condition([this] { return !slideObj->isRunning(); }, "the gun fires"));
    coverObj->canClose = in(coverPinObj);
    coverObj->canComeOff = off(coverPinObj);
    coverObj->goesOn().when(!off(feedTrayObj));
    coverPinObj->goesOn().when(is(coverObj, FeedCover::lifted) && is(feedTrayObj, mg42FeedTray::lifted));
    gripPinObj->goesOn().when(in(gripObj));

    slideObj->canLeave = off(bufferObj) && off(recoilObj) && in(boltObj);
    boltObj->goesOn().when(in(boltPusherObj));
    boltPusherObj->liesUnder(slideObj);
    boltPusherObj->liesUnder(boltObj);
    // The locker stands behind the firing pin.
    static constexpr float kHome = 0;
    firingPinObj->way().also(FallingInsert::inside).rearStop(kHome, !off(boltLockerObj));
    recoilObj->liesUnder(bufferObj);
    recoilObj->goesOn().when(!off(slideObj));
    bufferObj->goesOn().when(in(recoilObj) && off(stockObj));
    stockObj->goesOn().when(in(bufferObj));
    cockingSlideObj->canLeave = off(slideObj) && off(bufferObj);

    // A carrier that is forward stands in the way of the door, whether that is shut or open.
    const Condition isBlocked = is(slideObj, mg42Slide::inside) && !off(barrelObj);
    barrelDoorObj->way().also(LockLever::locked, LockLever::open).when(!isBlocked);
    barrelDoorObj->way().also(LockLever::open, LockLever::locked).when(!isBlocked);
    static constexpr float kOpen = 0, kShut = 1;
    barrelDoorObj->way().also(LockLever::locked).frontStop(kShut, isBlocked);
    barrelDoorObj->way().also(LockLever::open).rearStop(kOpen, isBlocked);
    barrelObj->goesOn().when(!off(barrelBushingObj));
    barrelBushingObj->liesUnder(barrelObj);

    // At the rear the folded bipod would lie before trigger and ejection port.
    bipodsHeadObj->way().also(Bipod::spread, Bipod::folded).when(!is(bipodsRootObj, mg42BipodsRoot::atRear));
    bipodsHeadObj->way().go(Bipod::folded, Bipod::spread).notHeld().anyPush().when(off(bipodsRootObj));

    // One that has been fired from is on its way to be filled, which may lead over the gun.
    const Condition isFull([this] { return beltObj->count() == beltObj->capacity(); }, "it is full");
    const Condition isBeltLoaded([this] { return !beltObj->isEmpty(); }, "it must hold cartridges");
    const Condition hasRoom =
        !in(coverObj) && in(feedTrayObj) && in(coverPinObj) && isFiringGame && isBeltLoaded;
    beltObj->goesOn(Belt::onTray).when(hasRoom).when(isFull);
    beltObj->way()
        .go(loose, Belt::onTray)
        .overZone()
        .onRelease()
        .when(hasRoom)
        .when(!isFull)
        .placed(0.9f)
        .sound(beltObj->soundIn);
}

void mg42GameCtrl::describeAction() {
    const Condition isLocked = in(barrelObj) && is(barrelDoorObj, LockLever::locked);
    triggerObj->safeWhen = is(safetyObj, SlidingSwitch::on);
    slideObj->isFree = !in(gripObj);
    slideObj->sprungWhen = in(recoilObj) && !off(bufferObj);
    slideObj->firesWhen = isLocked;
    // The hider's cone throws the gas back on the barrel: without it the action is half as fast.
    slideObj->gas = [this] { return flashHiderObj->isOff() ? 0.2f : 1.0f; };
    boltObj->getUnlocked = [isLocked, unlocked = boltObj->getUnlocked.get()] {
        return isLocked() ? unlocked() : 1;
    };
    BulletEmmiterObj->feedsWhen = in(boltObj) && in(coverObj) && in(feedTrayObj);

    // Unlocking, the bolt draws ahead of its wedge, which lets the rollers in.
    constexpr float kDrawn = 0.2f;  // of its way out
    boltLockerObj->way()
        .also(FallingInsert::inside)
        .driven([this] { return kDrawn * boltObj->getUnlocked(); }, in(boltObj));
    // At the rear its bar pushes the ejector out against the case. The next cartridge presses it in.
    constexpr float kPressedIn = 0.05f;
    constexpr float kAtBar = 0.55f;
    const auto isPushed = [this] {
        return BulletEmmiterObj->state != BulletEmmiter::magazin && slideObj->getOpenPercent() > kAtBar;
    };
    ejectorObj->way()
        .also(FallingInsert::inside)
        .driven([isPushed] { return isPushed() ? 0 : kPressedIn; }, in(boltObj));
}
