/*
 * Ties the shotgun's parts together by conditions that the parts ask for while the game runs. A
 * shell goes from the tube to the lifter and on to the chamber, and how far the carrier is open
 * decides when each may pass it on. describe sets up the feeding, the steps of both tutorials, the
 * order in which parts come off and go on, and what a hand may touch. The order makes a move
 * impossible, whereas the steps only judge it, so a weapon may be taken apart in a way that is
 * possible and still penalised.
 */
#include "weapons/BenelliM4/game.h"

COMPONENT(BenelliM4shellRelease);
COMPONENT(BenelliM4shellReleaseLever);
COMPONENT(BenelliM4stock);
COMPONENT(BenelliM4GameCtrl);

void BenelliM4shellRelease::describe(Legs& legs) {
    SlideStop::describe(legs);
    const Condition freesHousing([this] { return frees(); }, "the trigger housing must be free to come out");
    // Begins and ends seated, so the release itself stays where it is. A hand that holds it and
    // pushes along -Z takes the trigger housing with it, once the condition frees, set in
    // describeFeeding, is met.
    legs.go(seated, seated).held().push(-Z).when(freesHousing).passTo(triggerHousing);
}

Vec3 BenelliM4shellReleaseLever::restAngle() const {
    constexpr float kReached = 0.9f;  // by the hammer, on its way back
    constexpr float kPushed = 0.95f;
    // Up to 0.9 of the hammer's way the lever rests at toAngle, then the hammer pushes it along:
    // 0.95 of the way gives 0.475 and the full way 0.95, just short of fromAngle.
    const float pushed = kPushed * clamp01((hammer->travelled() - kReached) / (1 - kReached));
    return glm::mix(toAngle, fromAngle, pushed);
}

// The middle place isn't halfway but at 0.6. The other places are left to SlidingStock.
float BenelliM4stock::placeAt(int number) const {
    constexpr float kMiddle = 0.6f;
    return number == 1 ? kMiddle : SlidingStock::placeAt(number);
}

// Gives the number that placeAt turns into a position, so both have to count alike: 0.38 is place
// 0, 0.4 is place 1 and 0.8 is already place 2.
int BenelliM4stock::placeNear(float travel) const {
    constexpr float kToMiddle = 0.4f;
    constexpr float kToRear = 0.8f;
    return travel < kToMiddle ? 0 : travel < kToRear ? 1 : 2;
}

void BenelliM4GameCtrl::describe() {
    describeFeeding();
    describeSteps();
    describeOrder();
    describeTouch();
    hammerObj->isExposed = !in(triggerGuardObj);
    // Without the barrel or the striker the hammer still falls but fires nothing.
    hammerObj->strikesWhen = in(barrelObj) && in(strikerObj);
    triggerObj->safeWhen = is(safetyObj, SlidingSwitch::on);
}

void BenelliM4GameCtrl::describeFeeding() {
    constexpr float kPortOpen = 0.3f;  // further back the carrier covers the loading port,
    constexpr float kWindowOpen = 0.85f;
    // A carrier that isn't inside counts as closed, so it can't cover the loading port.
    const auto opened = [this] { return slideObj->isInside() ? slideObj->getOpenPercent() : 0.0f; };
    const Condition isGroupIn = in(triggerGuardObj);
    tubePortObj->opensWhen = [opened] { return opened() < kPortOpen; };
    tubePortObj->spillsWhen = off(triggerGuardObj);
    ammoInnerObj->opensWhen = [opened] { return opened() > kWindowOpen; };
    ammoInnerObj->seatedWhen = isGroupIn;
    ammoInnerObj->dropsWhen = held(shellReleaseObj);
    // The hammer lets the next shell out as it is cocked, and so does a hand on the lever.
    ammoInnerObj->takesWhen = is(tubePortObj, TubePort::idle) && [this, opened] {
        // Either the carrier is past the lifted position or a touched lever is turned beyond 0.9.
        // Both wait until no shell is halfway through the loading port.
        return opened() > lifted ||
               (shellReleaseLeverObj->touchedDown && shellReleaseLeverObj->triggeredPercent > 0.9f);
    };
    BulletEmmiterObj->feedsWhen = in(boltObj);
    BulletEmmiterObj->chambersWhen = in(barrelObj);
    // While a shell is arriving on the lifter, the carrier can't run home past it.
    slideObj->way().also(RailSlide::inside).frontStop(lifted, is(ammoInnerObj, ShellLifter::arriving));
    // A shell halfway through the port keeps the carrier from being drawn back over it.
    slideObj->way().also(RailSlide::inside).rearStop(none, !is(tubePortObj, TubePort::idle));
    // On safe the carrier can't cock a hammer that is down, so it stops there. With the trigger
    // group out there is no hammer in its way.
    slideObj->way()
        .also(RailSlide::inside)
        .rearStop(onSafe, is(safetyObj, SlidingSwitch::on) && is(hammerObj, SearedHammer::free) && isGroupIn);

    shellReleaseObj->holdsWhen = isGroupIn;
    shellReleaseObj->raisedByHandWhen = never;
    // A carrier without its handle is let go home: that is where the handle goes in.
    shellReleaseObj->liftedWhen = in(handleObj) && is(magBullets, TubeMagazine::empty) &&
                                  is(ammoInnerObj, ShellLifter::empty) &&
                                  !is(BulletEmmiterObj, BulletEmmiter::magazin) &&
                                  [this] { return slideObj->isWorking() && slideObj->isBehindSlideStop(); };
    // Keeps a raised release up once a shell lies in the window, though the empty lifter that
    // raised it is no longer given. Only a press closes the carrier then.
    shellReleaseObj->staysWhen = isGroupIn && is(ammoInnerObj, ShellLifter::arriving);
    // The group comes out only with its pin open and with no shell on the lifter, in the port or
    // on its way to the chamber, where it would be caught.
    shellReleaseObj->frees = is(triggerGuardPinObj, TakeDownPin::open) && isGroupIn &&
                             is(ammoInnerObj, ShellLifter::empty) && is(tubePortObj, TubePort::idle) &&
                             !is(BulletEmmiterObj, BulletEmmiter::magazin);
}

void BenelliM4GameCtrl::describeSteps() {
    comesApart({capObj, barrelObj, handGuardRObj, handGuardLObj, handleObj, slideObj, strikerLockObj,
                strikerObj, boltLockObj, boltObj, triggerGuardObj, gasValueRObj, gasValueLObj, gasPistonRObj,
                gasPistonLObj});
    // The pin never leaves the gun, so it isn't in the list above and its two states are added by
    // hand.
    assembled.push_back(is(triggerGuardPinObj, TakeDownPin::closed));
    stripped.push_back(is(triggerGuardPinObj, TakeDownPin::open));

    // A step is done when what stands in by holds; wants names what goes with it, such as the cap
    // for the barrel. The steps are asked for in the order in which they are added here.
    detachingSteps.step("emptied")
        .by({isChamberEmpty, is(magBullets, TubeMagazine::empty), is(ammoInnerObj, ShellLifter::empty),
             is(tubePortObj, TubePort::idle)})
        .wants({isUnfired});
    detachingSteps.step("barrel and handguards off")
        .by({off(barrelObj), off(handGuardRObj), off(handGuardLObj)})
        .wants({off(capObj)});
    detachingSteps.step("carrier out").by(off(slideObj)).wants({off(handleObj)});
    detachingSteps.step("bolt out")
        .by(off(boltObj))
        .wants({off(boltLockObj), off(strikerObj), off(strikerLockObj)});
    detachingSteps.step("trigger group out")
        .by(off(triggerGuardObj))
        .wants({is(triggerGuardPinObj, TakeDownPin::open)});
    detachingSteps.step("gas pistons out")
        .by({off(gasPistonRObj), off(gasPistonLObj)})
        .wants({off(gasValueRObj), off(gasValueLObj)});

    // The plugs have to be in, but for the pistons it is enough not to be off, as a plug holds
    // them from behind.
    attachingSteps.step("gas pistons in")
        .by({in(gasValueRObj), in(gasValueLObj), !off(gasPistonRObj), !off(gasPistonLObj)})
        .wants({isUnfired, isChamberEmpty, is(magBullets, TubeMagazine::empty),
                is(ammoInnerObj, ShellLifter::empty)});
    // Closing the pin finishes this step, since it can only close on a group that is in.
    attachingSteps.step("trigger group in")
        .by(is(triggerGuardPinObj, TakeDownPin::closed))
        .wants({in(triggerGuardObj)});
    attachingSteps.step("bolt in")
        .by(in(strikerLockObj))
        .wants({in(boltObj), in(boltLockObj), in(strikerObj)});
    attachingSteps.step("carrier in").by(in(handleObj)).wants({in(slideObj)});
    attachingSteps.step("barrel and handguards on")
        .by({in(capObj), in(handGuardRObj), in(handGuardLObj)})
        .wants({in(barrelObj)});
}

// What has to be on, or off, before a part comes off or goes on.
void BenelliM4GameCtrl::describeOrder() {
    constexpr int kLoose = DetailDetachable::loose;
    const Condition areGuardsOff = off(handGuardRObj) && off(handGuardLObj);
    // Here and below, also adds conditions to changes that the part's way already has, from the
    // first state to the second.
    barrelObj->way().also(LatchedPart::latched, LatchedPart::unlatched).when(off(capObj));
    // The barrel can't go on while the carrier is halfway onto its rails.
    barrelObj->way().also(kLoose, LatchedPart::unlatched).when(!is(slideObj, RailSlide::onRails));
    capObj->goesOn().when(in(barrelObj));
    // Drawn forward it leaves a live shell to fall.
    barrelObj->way().also(LatchedPart::latched, LatchedPart::unlatched).then([this] {
        // Only a shell that lies in the chamber falls; one in any other state is left alone.
        if (BulletEmmiterObj->state == BulletEmmiter::zatvor) BulletEmmiterObj->FallOut();
    });
    // The handguards go on before the barrel, which then keeps them in.
    for (RailPart* guard : {handGuardRObj, handGuardLObj})
        guard->way().also(kLoose, 0).when(!in(barrelObj));
    for (GasPiston* piston : {gasPistonRObj, gasPistonLObj})
        piston->way().also(kLoose, GasPiston::comingOut).when(areGuardsOff);
    for (GasPlug* plug : {gasValueRObj, gasValueLObj})
        plug->way().also(kLoose, GasPlug::comingOut).when(areGuardsOff);

    // The handle's way out needs the barrel off. Its way in doesn't ask for this.
    handleObj->canPass = !in(barrelObj);
    // Only a hand brings the carrier out onto its rails; a shot that throws it back stays inside.
    slideObj->way().also(RailSlide::inside, RailSlide::onRails).held().when(off(handleObj) && off(barrelObj));
    // The cam pin is asked for before the rest of the group, so a bare carrier is refused with
    // "camPin must be in".
    slideObj->way()
        .also(kLoose, RailSlide::onRails)
        .when(off(barrelObj) && in(boltLockObj) && carrierGroup().isReady());
    carrierGroup().describeOrder();
}

void BenelliM4GameCtrl::describeTouch() {
    // True while a shot drives the carrier, when no hand may catch it.
    const Condition isFireback = slideObj->drivenBack();
    const Condition areGuardsOn = !off(handGuardRObj) || !off(handGuardLObj);
    const Condition isGroupOut = !in(triggerGuardObj);
    bar(stockObj, !isFiringGame);
    for (RailPart* guard : {handGuardRObj, handGuardLObj})
        bar(guard, in(guard) && in(barrelObj));
    // A plug that is off may be picked up even with the handguards on; it just can't go in then.
    for (GasPlug* plug : {gasValueRObj, gasValueLObj})
        bar(plug, !off(plug) && areGuardsOn);
    // The piston is captured by value, since the condition is asked for long after this loop has
    // ended.
    for (GasPiston* piston : {gasPistonRObj, gasPistonLObj})
        bar(piston, !off(piston) && (areGuardsOn ||
                                     Condition([piston] { return piston->isOnFire; }, "a shot drives it")));
    for (const auto& [part, isBarred] : carrierGroup().barred())
        bar(part, isBarred);
    // With the barrel on, it can only be worked with its handle in.
    bar(slideObj, !off(slideObj) && (isFireback || (in(barrelObj) && off(handleObj) && !held(slideObj))));
    bar(triggerGuardObj, in(triggerGuardObj) && is(triggerGuardPinObj, TakeDownPin::closed));
    // With the group out, an open pin stays open, as it would have nothing to hold.
    bar(triggerGuardPinObj, is(triggerGuardPinObj, TakeDownPin::open) && isGroupOut);
    bar(shellReleaseLeverObj, isGroupOut);
    bar(safetyObj, isGroupOut);
    // The trigger is dead without a group that is pinned in, and while a shell is halfway through
    // the loading port.
    bar(triggerObj,
        isGroupOut || is(triggerGuardPinObj, TakeDownPin::open) || !is(tubePortObj, TubePort::idle));
    // Both shell openings decide for themselves whether they can take one. The text is what a
    // refused move reports.
    bar(tubePortObj, {[this] { return !tubePortObj->allowTouch(); }, "nothing can go in there"});
    bar(ammoInnerObj, {[this] { return !ammoInnerObj->allowTouch(); }, "nothing can go in there"});
}
