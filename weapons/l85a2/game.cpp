#include "weapons/l85a2/game.h"

#include "core/parts/root_detail.h"

COMPONENT(l85a2GameCtrl);

void l85a2GameCtrl::describe() {
    describeSteps();
    describeTouch();

    const Condition isOpen = !in(lowerObj);
    const Condition isSpringOut = off(recoilObj);
    const Condition isCarrierOff = off(slideObj);
    lowerObj->way()
        .also(l85a2Lower::open, l85a2Lower::closed)
        .when(!is(recoilObj, LatchedPart::unlatched) &&
              (isCarrierOff ||
               Condition([this] { return slideObj->getOpenPercent() < 0.8f; }, "the bolt must be closed")));

    slideObj->way().also(SlotCarrier::inside).rearStop(slideObj->rearStop, !isOpen || in(recoilObj));
    slideObj->canLeave = isOpen && isSpringOut;
    slideObj->goesOn().when(carrierGroup().isReady());
    carrierGroup().describeOrder();
    slideObj->sprungWhen = in(recoilObj);
    // A spring that hangs half out still brings it home, and comes out with it at its rear end.
    const Condition isSpringHanging = is(recoilObj, LatchedPart::unlatched);
    slideObj->way().also(SlotCarrier::inside).spring(Spring::toStart(1).when(isSpringHanging));
    slideObj->way()
        .go(SlotCarrier::inside, SlotCarrier::inside)
        .held()
        .atEnd()
        .when(isOpen && isSpringHanging)
        .passTo(recoilObj);
    handlerObj->canPass = isOpen && !in(recoilObj);
    handlerObj->goesOn().when(!in(recoilObj));  // said here, too: it tells the tutorial what comes out first
    recoilObj->goesOn().when(isOpen);

    // The gas parts go in from the front to the back, and come out the other way.
    const Condition isCoverOpen = is(gasTubeCoverObj, l85a2GasTubeCover::open);
    gasPistonObj->isUncovered = isCoverOpen && !in(gasPusherObj);
    gasPistonObj->getsGas = [this] { return gasPortObj->isSeated(); };
    gasPusherObj->way().also(TurnedPart::locked).on(gasPistonObj->object);
    gasPusherObj->way().also(TurnedPart::onRail).on(rootDetail->object);
    gasPusherObj->goesOn().when(isCoverOpen && in(gasPistonObj));
    // Put in before the plug it rests in its place, and locks once that is home. It presses a plug home that
    // was left a little out: nobody would look for the fault there.
    const Condition isPusherThere(
        [this] {
            return gasPusherObj->getInCurrentBoundsPercentPosition(gasPusherObj->AttachedBounds) < 1e-3f;
        },
        "its pusher is there");
    const Condition isPlugHome([this] { return gasPortObj->isSeated(); }, "the gas plug must be home");
    gasPusherObj->way()
        .also(TurnedPart::onRail, TurnedPart::locked)
        .orFree()
        .when((isPlugHome && in(gasPistonObj)) || !isPusherThere);
    gasPortObj->way().also(0).spring(
        Spring::toStart(1).when(is(gasPusherObj, TurnedPart::onRail) && isPusherThere));
    gasPortObj->goesOn().when(isCoverOpen);
    gasTubeCoverObj->way()
        .also(l85a2GasTubeCover::open, l85a2GasTubeCover::locked)
        .when(in(gasPusherObj) || off(gasPusherObj));

    triggerObj->safeWhen = is(safetyObj, SlidingSwitch::on);
    BulletEmmiterObj->feedsWhen = in(boltObj) && in(lowerObj);
    hammerObj->strikesWhen = in(strikerObj) && in(lowerObj);
    hammerObj->isExposed = isOpen;
}

void l85a2GameCtrl::describeSteps() {
    comesApart({magObj, lowerObj, recoilObj, handlerObj, slideObj, strikerPinObj, strikerObj, boltPinObj,
                boltObj, gasPusherObj, gasPistonObj, gasPortObj, susatObj});
    const Condition isCoverShut = is(gasTubeCoverObj, l85a2GasTubeCover::locked);
    assembled.insert(assembled.end(), {in(pinCObj), in(pinRObj), isCoverShut});
    stripped.insert(stripped.end(), {!in(pinCObj), !in(pinRObj), !isCoverShut});

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("sight off").by(off(susatObj));
    detachingSteps.step("housing off").by(off(lowerObj)).wants({!in(pinCObj), !in(pinRObj)});
    detachingSteps.step("carrier out").by(off(slideObj)).wants({off(recoilObj), off(handlerObj)});
    detachingSteps.step("bolt out")
        .by(off(boltObj))
        .wants({off(boltPinObj), off(strikerObj), off(strikerPinObj)});
    detachingSteps.step("gas parts out")
        .by({off(gasPusherObj), off(gasPistonObj), off(gasPortObj), !isCoverShut});

    attachingSteps.step("gas parts in")
        .by({isCoverShut, in(gasPusherObj), in(gasPistonObj), in(gasPortObj)})
        .wants({isUnfired, isChamberEmpty, any(pinCObj), any(pinRObj)});
    attachingSteps.step("bolt in").by(in(strikerPinObj)).wants({in(boltObj), in(boltPinObj), in(strikerObj)});
    attachingSteps.step("carrier in").by({in(slideObj), in(handlerObj), in(recoilObj)});
    attachingSteps.step("housing pinned").by({in(pinCObj), in(pinRObj)}).wants({in(lowerObj)});
    attachingSteps.step("sight on").by(in(susatObj));
    attachingSteps.step("magazine in").by(in(magObj));
}

void l85a2GameCtrl::describeTouch() {
    const Condition isOpen = !in(lowerObj);
    const Condition isCarrierIn = !off(slideObj);
    const Condition isCovered = is(gasTubeCoverObj, l85a2GasTubeCover::locked);
    bar(recoilObj, in(recoilObj) && !is(pinRObj, l85a2Pin::drawn));  // which lifts it out
    bar(pinCObj, isOpen);  // in, it would keep the housing from going on
    bar(pinRObj, is(pinRObj, l85a2Pin::drawn) && isOpen);
    const Condition isFireback = slideObj->drivenBack();
    bar(slideObj, isCarrierIn && (isFireback || (off(handlerObj) && in(lowerObj))));
    for (const auto& [part, isBarred] : carrierGroup().barred())
        bar(part, isBarred);
    bar(gasPusherObj, !off(gasPusherObj) && isCovered);
    bar(gasPistonObj, !off(gasPistonObj) && (isCovered || in(gasPusherObj)));
    bar(gasPortObj, !off(gasPortObj) && (isCovered || in(gasPusherObj)));
    for (DetailController* part :
         std::initializer_list<DetailController*>{triggerObj, safetyObj, selectorObj, slideStopObj})
        bar(part, isOpen);
}
