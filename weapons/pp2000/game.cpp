#include "weapons/pp2000/game.h"

#include "core/parts/root_detail.h"

COMPONENT(pp2000GameCtrl);

void pp2000GameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeAction();
    describeSocket();
}

void pp2000GameCtrl::describeSteps() {
    comesApart({receiverObj, slideObj, recoilObj});
    assembled.push_back(in(magShortObj) || in(magLongObj));
    for (const pp2000Magazine* magazine : {magShortObj, magLongObj})
        stripped.push_back({[magazine] { return !magazine->isInWell(); }, "no magazine may be in the well"});

    detachingSteps.step("magazine out")
        .by(off(magShortObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("receiver off").by(off(receiverObj)).wants({any(BulletFiredObj)});
    detachingSteps.step("slide and spring out").by({off(slideObj), off(recoilObj)});

    attachingSteps.step("spring and slide in")
        .by({in(slideObj), in(recoilObj)})
        .wants({isChamberEmpty, off(magShortObj)});
    attachingSteps.step("receiver on").by(in(receiverObj));
    attachingSteps.step("magazine in").by(in(magShortObj));
}

void pp2000GameCtrl::describeTouch() {
    const Condition isFireback = slideObj->drivenBack();
    const Condition isHalfOff = !in(receiverObj) && !off(receiverObj);
    const Condition isLoaded([this] { return magShortObj->isInWell() || magLongObj->isInWell(); },
                             "a magazine is in the well");
    // Open, it can be folded only to the side on which the weapon lies.
    const Condition isOnItsSide = is(stockObj, SideFoldingStock::unfolded) && !isTurnedOver;
    bar(stockRootObj, !isFiringGame);
    bar(stockLockObj, !isFiringGame);
    bar(stockObj, !isFiringGame || (in(stockRootObj) && isOnItsSide));
    bar(receiverObj, in(receiverObj) && !held(receiverObj));
    bar(receiverLockObj, !in(receiverObj) || isFireback || (isGuided && isLoaded));
    bar(slideObj, (!off(slideObj) && isHalfOff) || isFireback);
    bar(handlerObj, (!off(slideObj) && isHalfOff) || isFireback);
}

void pp2000GameCtrl::describeAction() {
    const Condition isClosed([this] { return slideObj->getOpenPercent() < 0.05f; }, "the bolt is closed");
    const Condition isSafe = is(selectorObj, FireSelector::safe);
    slideObj->worksWhen = in(receiverObj);
    slideObj->sprungWhen = in(recoilObj);
    slideObj->canLeave = off(receiverObj);
    slideObj->way().also(LiftedSlide::inside).rearStop(slideObj->safeStop, isSafe && in(receiverObj));
    const Condition isBoltInWay(
        [this] { return slideObj->isWorking() && slideObj->getOpenPercent() > slideObj->safeStop + 0.01f; },
        "the bolt is drawn back");
    selectorObj->stopAt(selectorObj->blockedAngle, isBoltInWay);
    handlerObj->swingsOut = held(slideObj) && in(slideObj) && in(receiverObj);

    recoilObj->liesUnder(slideObj);
    Legs& receiver = receiverObj->way();
    receiverObj->goesOn().when(off(slideObj) || isClosed);
    // A cartridge on its way stays in the action.
    Transition& comesLoose = receiver.also(pp2000Receiver::seated, pp2000Receiver::released);
    comesLoose.when(!slideObj->drivenBack()).then([this] {
        if (BulletEmmiterObj->state == BulletEmmiter::magazin) BulletEmmiterObj->OnZatvor();
    });
}

// The socket at the rear takes the stock or a magazine, and one catch holds either.
void pp2000GameCtrl::describeSocket() {
    const auto click = [this] { stockLockObj->PushOnce(); };
    Legs& mount = stockRootObj->way();
    stockRootObj->goesOn().when({[this] { return !magShortObj->isInSocket() && !magLongObj->isInSocket(); },
                                 "no magazine may be in its socket"});
    mount.also(LatchedPart::unlatched, LatchedPart::latched).then(click);
    mount.go(LatchedPart::latched, LatchedPart::unlatched)
        .anyPush()
        .when(held(stockLockObj))
        .placed(0.25f)
        .sound(stockRootObj->soundClipOut1);
    for (pp2000Magazine* magazine : {magShortObj, magLongObj}) {
        Legs& way = magazine->way();
        magazine->goesOn(pp2000Magazine::leavingSocket).when(off(stockRootObj) && isFiringGame);
        way.also(pp2000Magazine::leavingSocket, pp2000Magazine::asStock).then(click);
        way.go(pp2000Magazine::asStock, pp2000Magazine::leavingSocket)
            .anyPush()
            .when(held(stockLockObj))
            .placed(0.25f)
            .sound(magazine->soundClipOut1);
    }
}
