#include "weapons/p08/game.h"

COMPONENT(P08GameCtrl);

void P08GameCtrl::describe() {
    describeBarrel();
    describeStriker();
    describeSteps();
    describeTouch();
}

void P08GameCtrl::describeBarrel() {
    static constexpr float kShut = 0;
    constexpr int kPastCover = RecoilingBarrel::leaving + 1;
    const Condition isOpen = is(takedownLeverObj, LockLever::open);
    Legs& barrelWay = barrelObj->way();
    barrelWay.also(RecoilingBarrel::seated, RecoilingBarrel::leaving).when(isOpen);
    barrelWay.also(RecoilingBarrel::leaving, kPastCover).when(off(coverObj));
    barrelObj->goesOn().when(isOpen).when(in(toggleObj)).when(in(togglePinObj));
    barrelWay.also(RecoilingBarrel::seated).rearStop(kShut, held(barrelObj));
    barrelObj->drawnToMarkWhen = held(takedownLeverObj);
    barrelObj->overrunsWhen = isOpen;

    coverObj->way().also(p08Cover::seated).rearStop(kShut, !isOpen);
    coverObj->goesOn().when(isOpen).when(in(barrelObj));
    coverObj->knockedOffWhen = is(barrelObj, kPastCover);

    toggleObj->isPinned = in(togglePinObj);
    toggleObj->sprungWhen = in(barrelObj);
    togglePinObj->goesOn().when(in(toggleObj));
}

void P08GameCtrl::describeStriker() {
    strikerObj->liesUnder(toggleObj);
    strikerObj->goesOn().when(off(strikerStopObj));
    strikerSpringObj->goesOn().when(in(strikerObj)).when(off(strikerStopObj));
    strikerSpringObj->liesUnder(strikerStopObj);
    strikerObj->liesUnder(strikerSpringObj);
    strikerStopObj->liesUnder(toggleObj);
    Legs& stopWay = strikerStopObj->way();
    stopWay.also(WindingPart::seated, strikerStopObj->firstPath()).then([this] {
        toggleObj->isFolded = true;
    });
    stopWay.also(strikerStopObj->firstPath(), WindingPart::seated).then([this] {
        toggleObj->isFolded = false;
    });
    strikerObj->openness = [this] { return toggleObj->getOpenPercent(); };
    const Condition isSprung = in(strikerSpringObj) && in(strikerStopObj);
    strikerObj->sprungWhen = strikerObj->hasSpring = isSprung;
    const Condition isWhole = in(strikerObj) && isSprung;
    toggleObj->fallsShutWhen = !off(barrelObj) || isWhole;
    toggleObj->proppedWhen = off(barrelObj) && isWhole && Question([this] { return strikerObj->isCocked; });
    strikerObj->strikesWhen = in(barrelObj) && Condition([this] { return toggleObj->isOnFirePosition(); },
                                                         "the slide must be closed");

    // The plate carries the lever between trigger and sear, and the safety bears on it.
    triggerObj->connectedWhen = in(coverObj) && in(barrelObj);
    triggerObj->safeWhen = is(safetyObj, SafetyLever::on) && !off(coverObj);
}

void P08GameCtrl::describeSteps() {
    comesApart(
        {magObj, coverObj, barrelObj, toggleObj, togglePinObj, strikerStopObj, strikerSpringObj, strikerObj});
    assembled.push_back(is(takedownLeverObj, LockLever::locked));

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("barrel off").by(off(barrelObj)).wants({off(coverObj), any(takedownLeverObj)});
    detachingSteps.step("toggle out").by(off(toggleObj)).wants({off(togglePinObj)});
    detachingSteps.step("striker out").by({off(strikerObj), off(strikerSpringObj), off(strikerStopObj)});

    attachingSteps.step("striker in")
        .by(in(strikerStopObj))
        .wants({in(strikerObj), in(strikerSpringObj), isUnfired, isChamberEmpty});
    attachingSteps.step("toggle in").by(in(togglePinObj)).wants({in(toggleObj)});
    attachingSteps.step("barrel on")
        .by({is(takedownLeverObj, LockLever::locked), in(coverObj), in(barrelObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void P08GameCtrl::describeTouch() {
    const Condition isFiring([this] { return toggleObj->isDriven() || barrelObj->isFireback; },
                             "a shot drives it");
    const Condition isBarrelLeaving = !off(barrelObj) && !in(barrelObj);
    bar(coverObj, !off(coverObj) && held(triggerObj));
    bar(triggerObj, !off(coverObj) && (held(coverObj) || held(safetyObj)));
    bar(safetyObj, !off(coverObj) && held(triggerObj));
    bar(takedownLeverObj, isFiring || isBarrelLeaving);
    bar(toggleObj, isFiring || (!off(toggleObj) && isBarrelLeaving));
    bar(barrelObj, isFiring);
    bar(togglePinObj, !off(togglePinObj) && !off(barrelObj));
    bar(strikerSpringObj, !off(strikerSpringObj) && !off(toggleObj));
}
