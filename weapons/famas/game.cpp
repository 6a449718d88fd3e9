#include "weapons/famas/game.h"

COMPONENT(famasSelector);
COMPONENT(famasGameCtrl);

void famasGameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeSlide();
    describeHousing();

    coverBackObj->isPinned = in(pinBackObj);
    pinBackObj->goesOn().when(in(coverBackObj));
    pinUpObj->goesOn().when(in(coverUpObj) && !held(coverUpObj));
    for (FoldingLeg* leg : {bipodL, bipodR})
        leg->way().go(FoldingLeg::spread, FoldingLeg::folded).anyPush().when(off(coverUpObj)).letGo();
    hammerObj->isExposed = !in(usmObj);
    hammerObj->strikesWhen = in(strikerObj) && in(boltObj);
    BulletEmmiterObj->feedsWhen = !off(boltObj);
}

void famasGameCtrl::describeSlide() {
    const Condition isJoined = is(recoilPinObj, TakeDownPin::closed);
    slideObj->sprungWhen = recoilObj->reachesSlide = recoilObj->goesAlong = isJoined;
    slideObj->canLeave = !isJoined;
    slideObj->goesOn().when(in(boltObj));
    recoilObj->way().also(ChargingHandle::inSlot).spring(Spring::toStart(1).when(!isJoined));
    coverBackObj->goesOn().when(off(slideObj) || (in(slideObj) && isJoined));

    boltObj->goesOn().when(in(lockingPieceObj));
    lockingPieceObj->liesUnder(boltObj);
    lockingPieceObj->goesOn().when(off(slideObj) && in(strikerObj));
    strikerObj->liesUnder(lockingPieceObj);
    strikerObj->goesOn().when(off(boltObj));
}

void famasGameCtrl::describeHousing() {
    const Condition isHalfOut(
        [this] {
            constexpr float kHome = 0.05f;
            return !usmObj->isOff() && usmObj->travelled() > kHome;
        },
        "it is half out");
    usmPinObj->way().also(TakeDownPin::open, TakeDownPin::closed).when(!isHalfOut);
    usmObj->goesOn().when(off(coverBackObj)).then([this] {
        if (usmPinObj->state == TakeDownPin::closed) usmPinObj->way().take(TakeDownPin::open);
    });
    coverBackObj->way()
        .also(DrawnStock::comingOff, DrawnStock::seated)
        .when(is(usmPinObj, TakeDownPin::closed));
}

void famasGameCtrl::describeSteps() {
    comesApart({magObj, pinUpObj, pinBackObj, coverUpObj, coverBackObj, usmObj, slideObj, boltObj,
                lockingPieceObj, strikerObj});

    const Condition isHousingPinned = is(usmPinObj, TakeDownPin::closed);
    detachingSteps.step("magazine out").by(off(magObj));
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("carrying handle and butt off")
        .by({off(coverUpObj), off(coverBackObj)})
        .wants({off(pinUpObj), off(pinBackObj)});
    detachingSteps.step("hammer housing off").by(off(usmObj));
    detachingSteps.step("slide out and stripped")
        .by(off(strikerObj))
        .wants({off(slideObj), off(boltObj), off(lockingPieceObj)});

    attachingSteps.step("slide put together and joined")
        .by(is(recoilPinObj, TakeDownPin::closed))
        .wants({isChamberEmpty, in(slideObj), in(boltObj), in(lockingPieceObj), in(strikerObj)});
    attachingSteps.step("hammer housing pinned").by({isHousingPinned, in(usmObj)}).wants({any(recoilPinObj)});
    attachingSteps.step("butt and carrying handle pinned")
        .by({in(pinUpObj), in(pinBackObj)})
        .wants({in(coverUpObj), in(coverBackObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void famasGameCtrl::describeTouch() {
    const Condition isDriven([this] { return slideObj->isDriven(); }, "a shot drives it");
    const Condition isButtOn = !off(coverBackObj);
    bar(coverUpObj, in(coverUpObj) && !off(pinUpObj));
    bar(coverBackObj, isButtOn && (isDriven || in(pinBackObj)));
    for (FoldingLeg* leg : {bipodL, bipodR})
        bar(leg, !isFiringGame || !in(coverUpObj));
    bar(usmPinObj, in(coverBackObj));
    bar(usmObj, !off(usmObj) && is(usmPinObj, TakeDownPin::closed));
    bar(slideObj, isDriven || (!off(slideObj) && isButtOn));
    const Condition isLeftOpen([this] { return !slideObj->isOnFirePosition() && !slideObj->isSprung(); },
                               "the carrier stands open");
    bar(recoilPinObj, isButtOn || isDriven || !in(slideObj) || isLeftOpen);
    bar(recoilObj, isDriven);
    bar(selector3Obj, !in(usmObj));
    bar(triggerObj, held(selector3Obj) || held(selectorObj));
}
