/*
 * Ties pump, bolt, elevator, shells and trigger group of the shotgun together by conditions on one
 * another. The travel of the pump, pumped(), drives most of it: the bolt and the elevator follow
 * it, and its value opens and shuts the ports. That holds while the bolt slide is in; without it
 * the bolt goes its own way to the takedown mark. The steps say what counts as progress, while the
 * order of single parts is kept by conditions on their ways and by bars on touch.
 */
#include "weapons/mossberg500/game.h"

#include "core/parts/root_detail.h"

COMPONENT(mos500Elevator);
COMPONENT(mossberg500GameCtrl);

namespace {

constexpr int kLoose = DetailDetachable::loose;
constexpr float kUnlocked = 0.03f;  // so far the pump goes before it takes the bolt along

}  // namespace

void mos500Elevator::describe(Legs& legs) {
    HingedPart::describe(legs);
    legs.also(lifted).spring(Spring::turnTo(toAngle, 180));
}

// Runs after the base class, so that the angle from the curve is the one that stays. A lifted or
// removed elevator is not touched, nor is one without the bolt slide.
void mos500Elevator::afterOnUpdate() {
    HingedPart::afterOnUpdate();
    if (AttachedPhase == closed && isDriven()) object->setLocalEuler({0, curveOnPump.at(pumped()), 0});
}

void mossberg500GameCtrl::describe() {
    describeAction();
    describeFeeding();
    describeSteps();
    describeOrder();
    describeTouch();
}

void mossberg500GameCtrl::describeAction() {
    constexpr float kSlidesHome = 0.05f;
    const Condition isBoltSlideMoving =
        (held(boltSlideObj) && !in(boltSlideObj)) || is(boltSlideObj, LatchedPart::unlatched);
    boltObj->gas = [] { return 0.0f; };  // it moves by hand alone
    // The spring helps along the last 5% of the way home. Further back the pump stays where the
    // hand leaves it.
    slideObj->sprungWhen = in(boltSlideObj) && [this] { return pumped() < kSlidesHome; };
    slideObj->drawnToMarkWhen = held(boltSlideObj) || isBoltSlideMoving;
    boltObj->sprungWhen = never;
    // The bolt slide turns the locking block down first, and then takes the bolt along.
    const auto follow = [this] {
        // The first 3% of the pump give the bolt 0, and the rest is stretched to the full way:
        // 0.515 gives 0.5, and 1 gives 1.
        if (in(boltSlideObj)()) return std::max(0.0f, pumped() - kUnlocked) / (1 - kUnlocked);
        return boltObj->way().nextTowards(boltObj->takeDownMark, 1);
    };
    boltObj->way().also(RailSlide::inside).driven(follow, in(boltSlideObj) || isBoltSlideMoving);
    // A hammer that is free or on safe cock leaves the action unlocked, and so does a trigger
    // housing that is out.
    const Condition isLocked =
        !is(hammerObj, {SearedHammer::free, SearedHammer::onSafeCock}) && in(triggerHousingObj);
    const Condition isLockPressed([this] { return slideObj->touchedDownByOther; }, "its catch is pressed");
    actionLockObj->isCaught =
        isLocked && Condition([this] { return slideObj->isOnFirePosition(); }, "the slide must be closed");
    Legs& pump = slideObj->way();
    // The pump is stopped after its small play for either of two reasons: the lock is on and its
    // catch not pressed, or a shell is just going through the tube port.
    pump.also(RailSlide::inside)
        .rearStop(lockPlay, (isLocked && !isLockPressed) || !is(tubePortObj, TubePort::idle));
    // While a shell is arriving on the elevator the pump is kept at the rear, so that it cannot
    // close before the shell lies there.
    pump.also(RailSlide::inside).frontStop(rearEnd, is(BulletOnElevatorObj, ShellLifter::arriving));

    hammerObj->isExposed = !in(triggerHousingObj);
    // A barrel that is unlatched, a missing bolt slide or a pump that is not closed each keep the
    // hammer from striking.
    hammerObj->strikesWhen =
        !is(barrelObj, LatchedPart::unlatched) && in(boltSlideObj) &&
        Condition([this] { return slideObj->isOnFirePosition(); }, "the slide must be closed");
    triggerObj->safeWhen = is(safetyObj, SlidingSwitch::on);
    elevatorObj->isDriven = in(boltSlideObj);
    elevatorObj->pumped = [this] { return pumped(); };
}

void mossberg500GameCtrl::describeFeeding() {
    constexpr float kLowerPort = 0.85f;   // up to there the raised elevator leaves it open,
    constexpr float kUpperPort = 0.9f;    // and from here on the bolt the other one
    constexpr float kInterrupted = 0.5f;  // from here on nothing passes the interrupter,
    constexpr float kInterrupter = 0.2f;  // until it opens here on the way forward
    // On the way back the lower port shuts at 0.85 and the upper one opens beyond 0.9, so between
    // them neither is open. A part that is off no longer blocks anything, hence each off() before
    // the test of the pump.
    tubePortObj->opensWhen = off(elevatorObj) || [this] { return pumped() < kLowerPort; };
    tubePortObj->passesWhen = off(cartInterrObj) || [this] { return pumped() < kInterrupted; };
    tubePortObj->spillsWhen = off(cartStopObj);
    BulletOnElevatorObj->seatedWhen = in(elevatorObj) && !off(boltObj);
    BulletOnElevatorObj->opensWhen = [this] { return pumped() > kUpperPort; };
    BulletOnElevatorObj->takesWhen = [this] { return pumped() > 0.95f; };
    // Coming forward, the next shell has to wait until the pump is below 0.2, although the
    // interrupter shut at 0.5 on the way back.
    BulletOnElevatorObj->readyWhen = off(cartInterrObj) || [this] { return pumped() < kInterrupter; };
    BulletEmmiterObj->feedsWhen = in(boltSlideObj);
    BulletEmmiterObj->chambersWhen = in(barrelObj);
}

void mossberg500GameCtrl::describeSteps() {
    comesApart({barrelObj, pinObj, triggerHousingObj, cartStopObj, cartInterrObj, boltSlideObj, slideObj,
                boltObj, elevatorObj});

    // Chamber, tube, elevator and port must all be empty. A shot counts as a try at this step,
    // which wants nothing fired.
    detachingSteps.step("emptied")
        .by({isChamberEmpty, is(BulletsOnMagObj, TubeMagazine::empty),
             is(BulletOnElevatorObj, ShellLifter::empty), is(tubePortObj, TubePort::idle)})
        .triedBy(!isUnfired)
        .wants({isUnfired});
    detachingSteps.step("barrel off").by(off(barrelObj));
    detachingSteps.step("trigger housing out").by(off(triggerHousingObj)).wants({off(pinObj)});
    detachingSteps.step("stop and interrupter out").by({off(cartStopObj), off(cartInterrObj)});
    // Pump and bolt come off in either order, but the bolt slide has to be out before them.
    detachingSteps.step("pump and bolt off").by({off(slideObj), off(boltObj)}).wants({off(boltSlideObj)});
    detachingSteps.step("elevator out").by(off(elevatorObj));

    attachingSteps.step("elevator, bolt and pump in")
        .by({in(elevatorObj), in(boltObj), in(slideObj)})
        .wants({isUnfired, isChamberEmpty, is(BulletsOnMagObj, TubeMagazine::empty),
                is(BulletOnElevatorObj, ShellLifter::empty)});
    attachingSteps.step("bolt slide in").by(in(boltSlideObj));
    attachingSteps.step("stop and interrupter in").by({in(cartStopObj), in(cartInterrObj)});
    // The pin is what completes this step. The housing must be in first, since the pin goes on
    // only then.
    attachingSteps.step("trigger housing in").by(in(pinObj)).wants({in(triggerHousingObj)});
    attachingSteps.step("barrel on").by(in(barrelObj));
}

// What has to be on, or off, before a part comes off or goes on.
void mossberg500GameCtrl::describeOrder() {
    const Condition isAtMark([this] { return slideObj->isAtMark(); }, "the pump must be half back");
    const Condition isHousingOut = off(triggerHousingObj);
    const Condition isUnlocked([this] { return boltObj->getOpenPercent() > 0 || boltSlideObj->isOff(); },
                               "the bolt must be unlocked");
    static constexpr float kGives = 0.1f;
    // While the bolt is locked the screw gives a tenth of its way and stops. To turn it right out,
    // the bolt must be open or its slide off.
    barrelScrewObj->way().also(ReleaseButton::out).rearStop(kGives, !isUnlocked);
    barrelScrewObj->way().also(ReleaseButton::out, ReleaseButton::pressed).when(isUnlocked);
    // The barrel closes the way of the rails, so neither pump nor bolt may still be on them when
    // it goes on.
    barrelObj->way()
        .also(kLoose, LatchedPart::unlatched)
        .when(!is(slideObj, RailSlide::onRails) && !is(boltObj, RailSlide::onRails));

    // Stop and interrupter can be put in only while the housing is out, so it has to wait for both
    // of them.
    triggerHousingObj->way().also(kLoose, HingedPart::comingOff).when(in(cartStopObj) && in(cartInterrObj));
    pinObj->way().also(kLoose, 0).when(in(triggerHousingObj));
    for (ScrewedPart* part : {cartStopObj, cartInterrObj})
        part->way().also(kLoose, ScrewedPart::unscrewed).when(in(boltSlideObj) && isHousingOut);

    // The bolt slide latches and unlatches at the same place, with the pump half back.
    boltSlideObj->way().also(LatchedPart::latched, LatchedPart::unlatched).when(isAtMark);
    boltSlideObj->way().also(LatchedPart::unlatched, LatchedPart::latched).when(isAtMark);
    boltSlideObj->way()
        .also(kLoose, LatchedPart::unlatched)
        .when(isHousingOut && is(slideObj, RailSlide::inside) && is(boltObj, RailSlide::inside) &&
              in(elevatorObj));
    // Leaving the receiver needs the bolt slide and the barrel off. Going back onto the rails
    // needs just the barrel off, as the bolt slide cannot go in before both are inside.
    for (RailSlide* slide : {slideObj, boltObj}) {
        slide->way().also(RailSlide::inside, RailSlide::onRails).when(off(boltSlideObj) && off(barrelObj));
        slide->way().also(kLoose, RailSlide::onRails).when(off(barrelObj));
    }
    // A shell that the extractors still hold falls.
    boltObj->way().also(RailSlide::onRails, kLoose).then([this] {
        if (BulletEmmiterObj->state == BulletEmmiter::zatvor) BulletEmmiterObj->FallOut();
    });
    // Taking the lifted elevator off also moves a safety that is off to on.
    elevatorObj->way().also(HingedPart::lifted, HingedPart::comingOff).then([this] {
        if (safetyObj->state == SlidingSwitch::off) safetyObj->way().take(SlidingSwitch::on);
    });
}

void mossberg500GameCtrl::describeTouch() {
    const Condition isHousingIn = !off(triggerHousingObj);
    bar(triggerHousingObj, in(triggerHousingObj) && (!off(pinObj) || held(triggerObj)));
    // It comes out on the right, towards whoever looks at that side.
    bar(pinObj, in(pinObj) && isTurnedOver);
    // The screw can be touched only while the barrel is in, and the barrel only while it is not.
    // So a seated barrel has to be loosened by its screw.
    bar(barrelScrewObj, !in(barrelObj));
    bar(barrelObj, in(barrelObj));
    // Stop and interrupter lie over the bolt slide, and the housing over all three, so they are
    // uncovered in that order.
    bar(boltSlideObj, !off(boltSlideObj) && (isHousingIn || !off(cartInterrObj) || !off(cartStopObj)));
    bar(boltObj, !off(boltObj) && !off(boltSlideObj));
    for (ScrewedPart* part : {cartStopObj, cartInterrObj})
        bar(part, !off(part) && (isHousingIn || !in(boltSlideObj)));
    bar(elevatorObj, !off(elevatorObj) && !off(boltObj));
    // Trigger and safety bar each other while held, so a second finger cannot work one against the
    // other.
    bar(triggerObj, !in(pinObj) || held(safetyObj) || held(triggerHousingObj));
    bar(safetyObj, held(triggerObj));
    bar(actionLockObj, !in(triggerHousingObj));
    bar(tubePortObj, {[this] { return !tubePortObj->allowTouch(); }, "nothing can go in there"});
    bar(BulletOnElevatorObj,
        {[this] { return !BulletOnElevatorObj->allowTouch(); }, "nothing can go in there"});
}
