#include "weapons/sks/game.h"

COMPONENT(sksGameCtrl);

void sksGameCtrl::describe() {
    describeAction();
    describeLoading();
    describeGasSystem();
    describeFurniture();
    describeSteps();
    describeTouch();
}

void sksGameCtrl::describeAction() {
    const Condition isCarrierIn = in(slideObj);
    coverObj->isPinned = [this] { return !coverLockObj->isOut(); };
    coverObj->isPushedOut = in(recoilObj);
    coverObj->way().also(DrawnStock::comingOff, DrawnStock::seated).then([this] {
        coverLockObj->slideHome();
    });
    coverObj->goesOn().when(isCarrierIn);
    recoilObj->liesUnder(coverObj);
    recoilObj->goesOn().when(in(slideObj));
    slideObj->canLeave = off(coverObj) && off(recoilObj);
    slideObj->sprungWhen = in(recoilObj) && [this] { return !recoilObj->isFlying(); };
    slideObj->goesOn().when(in(boltObj));
    hammerObj->isExposed = !in(gripObj);
    hammerObj->strikesWhen = BulletEmmiterObj->feedsWhen = in(boltObj);
}

void sksGameCtrl::describeLoading() {
    const Condition isMagazineIn = in(magObj);
    BulletInserterObj->opensWhen =
        isMagazineIn && Question([this] {
            return !slideObj->isInside() || slideObj->isHeldOpen || slideObj->isBehindSlideStop();
        });
    BulletInserterObj->emptiesWhen = off(magCoverObj);
    // A clip, or a cartridge on its way in, keeps the carrier open.
    slideStopObj->holdsWhen = isMagazineIn;
    slideStopObj->liftedWhen = !off(clipObj) || is(BulletInserterObj, LoadingPort::passing);
    // Its guide is on the carrier, which has to wait for it.
    clipObj->goesOn().when(in(slideObj) &&
                           Condition([this] { return slideObj->isHeldOpen; }, "the carrier must be caught"));
}

void sksGameCtrl::describeGasSystem() {
    constexpr float kFallsShut = 180;
    const Condition isTubeFree = !is(gasTubeLockObj, sksTubeLever::locked);
    const Condition isPusherFree = isFiringGame && is(gasTubeLockObj, sksTubeLever::open);
    gasTubeObj->way().also(HingedPart::closed, HingedPart::lifted).when(isTubeFree);
    gasTubeObj->way().also(HingedPart::lifted, HingedPart::closed).when(isTubeFree);
    gasTubeObj->way().also(HingedPart::lifted).spring(Spring::turnTo(gasTubeObj->toAngle, kFallsShut));
    gasTubeObj->goesOn().when(!is(pistonObj, GasPiston::comingOut) && !is(pusherObj, GasRod::comingOut));
    gasTubeLockObj->stopAt(gasTubeLockObj->blockedAngle,
                           !isFiringGame || !off(gasTubeObj) || is(pusherObj, GasRod::comingOut));
    pistonObj->isUncovered = off(gasTubeObj);
    pistonObj->getsGas = in(gasTubeObj);
    pistonObj->way().also(GasPiston::comingOut).spring(Spring::toStart(1));
    pusherObj->way().also(GasRod::seated, GasRod::comingOut).when(isPusherFree && off(pistonObj));
    pusherObj->goesOn().when(isPusherFree && off(pistonObj));
}

// Stock, trigger housing and magazine come off one after the other, the stock last.
void sksGameCtrl::describeFurniture() {
    const Condition isRodOnItsWay = is(ramrodObj, CleaningRod::drawn);
    const Condition isEmpty([this] { return MagazineBulletsObj->isEmpty(); }, "the magazine is loaded");
    gripObj->isFree = off(magCoverObj) && is(safetyObj, FireSelector::safe);
    gripObj->goesOn().when(in(magObj));
    magObj->isFree = off(gripObj) && isEmpty;
    magObj->goesOn().when(in(woodObj));
    woodObj->isFree = off(gripObj) && off(magObj) && !in(ramrodObj) && !is(bayonetObj, sksBayonet::folded);
    woodObj->goesOn().when(!in(ramrodObj) && !is(bayonetObj, sksBayonet::folded));
    magCoverObj->way().also(HingedFloorplate::swinging, HingedFloorplate::closed).when(in(gripObj));

    // A hand on the floorplate of a loose magazine has that.
    for (const int hanging : {HingedFloorplate::swinging, HingedFloorplate::open})
        magCoverObj->way().go(hanging, hanging).held().anyPush().when(off(magObj)).passTo(magObj);

    bayonetObj->stopAt(bayonetObj->blockedAngle, isRodOnItsWay);
    ramrodObj->goesOn().when(!is(bayonetObj, sksBayonet::extended));
}

void sksGameCtrl::describeSteps() {
    comesApart(
        {ramrodObj, caseObj, boltObj, slideObj, recoilObj, coverObj, gasTubeObj, pistonObj, magCoverObj});
    for (const DetailController* fixed :
         std::initializer_list<const DetailController*>{gripObj, magObj, woodObj, pusherObj})
        assembled.push_back(in(fixed));
    assembled.insert(assembled.end(),
                     {is(coverLockObj, LockLever::locked), is(gasTubeLockObj, sksTubeLever::locked)});

    const Condition isEmpty([this] { return MagazineBulletsObj->isEmpty(); }, "the magazine is loaded");
    detachingSteps.step("magazine emptied")
        .by(is(BulletInserterObj, LoadingPort::falling))
        .wants({off(magCoverObj)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty).wants({any(BulletInserterObj)});
    detachingSteps.step("cleaning kit and rod out").by({off(ramrodObj), off(caseObj)}).wants({isEmpty});
    detachingSteps.step("cover off").by(off(coverObj)).wants({any(coverLockObj)});
    detachingSteps.step("spring, carrier and bolt out")
        .by({off(recoilObj), off(boltObj)})
        .wants({off(slideObj)});
    detachingSteps.step("gas tube and piston off")
        .by(off(pistonObj))
        .wants({off(gasTubeObj), any(gasTubeLockObj)});

    attachingSteps.step("gas tube locked")
        .by({is(gasTubeLockObj, sksTubeLever::locked), in(gasTubeObj), in(pistonObj)})
        .wants({isChamberEmpty, isEmpty});
    attachingSteps.step("bolt, carrier and spring in").by({in(recoilObj), in(slideObj), in(boltObj)});
    attachingSteps.step("cover locked").by({is(coverLockObj, LockLever::locked), in(coverObj)});
    attachingSteps.step("cleaning kit and rod in").by({in(ramrodObj), in(caseObj)});
    attachingSteps.step("magazine shut").by(in(magCoverObj));
}

void sksGameCtrl::describeTouch() {
    const Condition isFireback = slideObj->drivenBack();
    const Condition isPistonDriven([this] { return pistonObj->isOnFire || pistonObj->isFlying(); },
                                   "the gas drives the piston");
    const Condition isSpringFlying([this] { return recoilObj->isFlying(); }, "the spring flies");
    const Condition isGripOut = !in(gripObj);
    bar(ramrodObj, in(ramrodObj) && is(bayonetObj, sksBayonet::extended));
    // Turned over one sees but the end of its pin.
    bar(coverLockObj, isFireback || !in(coverObj) || (isGuided && isTurnedOver));
    bar(coverObj,
        in(coverObj) && !Condition([this] { return coverLockObj->isOut(); }, "its lever must be out"));
    bar(recoilObj, !off(recoilObj) && (isSpringFlying || isFireback));
    bar(slideObj, !off(clipObj) || isFireback || (!off(slideObj) && isSpringFlying));
    // Locked without the tube it would have to be opened again for that.
    bar(gasTubeLockObj, isGuided && off(gasTubeObj));
    bar(gasTubeObj, in(gasTubeObj) && is(gasTubeLockObj, sksTubeLever::locked));
    bar(pistonObj, !off(pistonObj) && (!off(gasTubeObj) || isPistonDriven));
    bar(pusherObj, !isFiringGame || (in(pusherObj) && !is(gasTubeLockObj, sksTubeLever::open)));
    bar(gripObj, !isFiringGame || (!off(gripObj) && !off(slideObj)));
    bar(magObj, !isFiringGame || (in(magObj) && !off(slideObj)));
    bar(woodObj, !isFiringGame || (!off(woodObj) && !off(magObj)));
    bar(triggerObj, held(safetyObj) || off(slideObj) || isGripOut);
    bar(safetyObj, held(triggerObj) || isGripOut);
    bar(BulletInserterObj, Condition());  // cartridges go in there, but are not taken out
}
