/*
 * Ties the parts together by conditions: what a part's move needs from the others, in which steps
 * the weapon comes apart and goes together, and when a hand may not touch a part. The same order
 * is told in several places, so a change to it, as to pusher, cable, pulley and firing device, has
 * to agree in describe(), describeSteps() and describeTouch().
 */
#include "weapons/an94/game.h"

#include "core/parts/root_detail.h"
#include "engine/scene/scene.h"

COMPONENT(an94GameCtrl);

COMPONENT(an94Ramrod2);

void an94Ramrod2::describe(Legs& legs) {
    constexpr float kRise = 0.15f;
    static constexpr float kRisen = 1;
    // With cleaningRodFront off, a spring lifts the rod to the end of this leg, where the step to
    // drawn begins. With it on, the other spring takes the rod back to the start.
    legs.leg(stored)
        .named("attached")
        .along(AttachedBounds0)
        .pose(fromAngle)
        .frontStop(kRisen, off(cleaningRodFront))  // no hand pushes it down again
        .spring(Spring::toEnd(kRise).when(off(cleaningRodFront)))
        .spring(Spring::toStart(kRise));
    legs.leg(drawn).named("drawn").along(AttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(stored, drawn).held().atEnd().push(-X).when(off(cleaningRodFront)).placed(0.03f).sound(soundOut1);
    legs.go(drawn, stored).held().atStart().placed(1).letGo().sound(soundIn2);
    legs.slidesOff(drawn, soundOut2, soundIn1).when(off(cleaningRodFront));
}

void an94GameCtrl::describe() {
    describeSteps();
    describeTouch();

    BulletEmmiterObj->feedsWhen = in(boltObj);
    // The cable draws it home, or the hammer pushes it; and nearly shut it slips home by itself.
    slideObj->sprungWhen =
        is(cableEndObj, an94CableEnd::hooked) || (in(hammerObj) && in(bufferObj)) ||
        Condition([this] { return slideObj->getOpenPercent() < nearlyShut; }, "the bolt must be closed");
    const Condition isStockFolded = is(stockObj, SideFoldingStock::folded);
    // A rod on its way counts as neither in nor off, so one half drawn blocks the stock.
    stockObj->way()
        .also(SideFoldingStock::folded, SideFoldingStock::swinging)
        .when((in(ramrod1Obj) || off(ramrod1Obj)) && (in(ramrod2Obj) || off(ramrod2Obj)));
    // ramrod2Obj goes in before ramrod1Obj, and describeTouch() has them come out the other way
    // round.
    ramrod1Obj->goesOn().when(isStockFolded && in(ramrod2Obj));
    ramrod2Obj->goesOn().when(isStockFolded);

    const Condition isDeviceDown(
        [this] { return firingDeviceObj->AttachedPhase != an94FiringDevice::lifted; },
        "the firing device is on its way out");
    magObj->goesOn().when(in(gripObj) && isDeviceDown);
    gripObj->way()
        .also(LatchedPart::latched, LatchedPart::unlatched)
        .when(is(gripLockObj, LockLever::open) && off(magObj) && is(safetyObj, SlidingSwitch::off) &&
              is(searPlateObj, FireSelector::automatic));

    const Condition isUnlocked = is(coverLockObj, LockLever::open);
    coverObj->way().also(HingedPart::closed, HingedPart::lifted).when(isUnlocked);
    coverObj->way()
        .also(HingedPart::lifted)
        .spring(Spring::turnTo(coverObj->fromAngle, 180).when(isUnlocked));
    coverObj->goesOn().when(is(coverLockObj, LockLever::open) && in(firingDeviceObj));
    // A cartridge that is fed or on its way holds the device at home. Taking out the magazine is
    // not enough, as one already fed stays behind.
    firingDeviceObj->way()
        .also(an94FiringDevice::home, an94FiringDevice::forwards)
        .when(is(safetyObj, SlidingSwitch::off) && is(nextCartridgeObj, an94BulletEmmiter::empty));
    // With the grip still on, the selector has to stand at automatic; for a guided user
    // isSelectorFirst in describeTouch() asks for this before the device leaves home.
    firingDeviceObj->way()
        .also(an94FiringDevice::forwards, an94FiringDevice::lifted)
        .when(off(magObj) && (off(gripObj) || is(searPlateObj, FireSelector::automatic)));
    // Once the device is on, describeTouch() bars the pulley, the buffer, the cable end and the
    // pusher, so these have to be in their places beforehand.
    firingDeviceObj->goesOn().when(off(magObj) && in(wheelObj) && in(bufferObj) && in(pusherObj) &&
                                   in(slideObj) && in(boltObj) && in(hammerObj) &&
                                   is(cableEndObj, an94CableEnd::hooked));

    // The hammer has to be in its track with travelled() under 0.2; one that stands at 0.5 keeps
    // the buffer from going on or closing.
    const Condition hasHammerLeftRoom([this] { return hammerObj->leavesRoomForBuffer(); },
                                      "the hammer must be forward");
    bufferObj->way().also(HingedPart::lifted).spring(Spring::turnTo(bufferObj->toAngle, 180));
    // Let go there, it is pushed off by its own spring.
    bufferObj->way().also(HingedPart::comingOff).freeSprings = {Spring::toEnd(1)};
    bufferObj->way().also(HingedPart::comingOff, DetailDetachable::loose).orFree();
    bufferObj->way().also(HingedPart::closed, HingedPart::lifted).when(hasHammerLeftRoom);
    bufferObj->goesOn().when(hasHammerLeftRoom);
    // The order is pusher, cable, pulley: the cable is hooked only with the pusher in, and the
    // pulley goes on only with the cable hooked.
    wheelObj->goesOn().when(is(cableEndObj, an94CableEnd::hooked));
    cableEndObj->way().also(an94CableEnd::aside, an94CableEnd::hooked).when(in(pusherObj));
    triggerObj->safeWhen = is(safetyObj, SlidingSwitch::on);
    // On safe the carrier is stopped at safeStop, so the switch waits until it is closed and the
    // stroke of a shot has ended.
    safetyObj->way()
        .also(SlidingSwitch::off, SlidingSwitch::on)
        .when(Condition([this] { return slideObj->isOnFirePosition(); }, "the bolt carrier must be closed"))
        .when(Condition([this] { return !firingDeviceObj->isOnFire(); }, "the firing device is moving"));
}

void an94GameCtrl::describeSteps() {
    comesApart({magObj, dtkObj, caseObj, ramrod1Obj, ramrod2Obj, coverObj, firingDeviceObj, wheelObj,
                bufferObj, hammerObj, slideObj, boltObj, pusherObj, gripObj});
    const Condition isHooked = is(cableEndObj, an94CableEnd::hooked);
    const Condition isUnhooked = is(cableEndObj, an94CableEnd::aside);
    // The cable end and the two locks are not among the parts given to comesApart(), so their
    // states are added here to what counts as assembled, and the opposite ones below to stripped.
    assembled.insert(assembled.end(),
                     {is(coverLockObj, LockLever::locked), isHooked, is(gripLockObj, LockLever::locked)});
    stripped.insert(stripped.end(),
                    {is(coverLockObj, LockLever::open), isUnhooked, is(gripLockObj, LockLever::open)});
    const Condition isFeedEmpty = is(nextCartridgeObj, an94BulletEmmiter::empty);

    detachingSteps.step("magazine out").by(off(magObj)).wants({isUnfired});
    detachingSteps.step("both cartridges out").by({isChamberEmpty, isFeedEmpty});
    detachingSteps.step("cleaning rod and kit out")
        .by({off(caseObj), off(ramrod2Obj)})
        .wants({off(ramrod1Obj)});
    detachingSteps.step("firing device out")
        .by(off(firingDeviceObj))
        .wants({is(coverLockObj, LockLever::open), off(coverObj)});
    // This follows the device, which bars buffer, pulley and cable end while it is on, and goes
    // before the pusher, which a hooked cable bars.
    detachingSteps.step("buffer and pulley off, cable unhooked")
        .by({off(bufferObj), isUnhooked})
        .wants({off(wheelObj), any(pusherObj)});
    detachingSteps.step("carrier, bolt, hammer and pusher out")
        .by({off(pusherObj), off(boltObj)})
        .wants({off(hammerObj), off(slideObj)});
    detachingSteps.step("brake and grip off")
        .by({off(gripObj), off(dtkObj)})
        .wants({is(gripLockObj, LockLever::open)});

    attachingSteps.step("brake and grip on")
        .by({in(dtkObj), is(gripLockObj, LockLever::locked)})
        .wants({isUnfired, isChamberEmpty, isFeedEmpty, in(gripObj)});
    attachingSteps.step("carrier, bolt, hammer and pusher in")
        .by({in(hammerObj), in(pusherObj)})
        .wants({in(slideObj), in(boltObj), any(bufferObj)});
    attachingSteps.step("cable hooked, pulley and buffer on")
        .by({in(wheelObj), in(bufferObj)})
        .wants({isHooked});
    // Here !off also accepts a device or cover that is on but not yet fully in; the next step
    // wants both in.
    attachingSteps.step("firing device in, cover on")
        .by({is(coverLockObj, LockLever::locked), !off(firingDeviceObj), !off(coverObj)});
    attachingSteps.step("cleaning rod and kit in")
        .by({in(caseObj), in(ramrod1Obj)})
        .wants({in(ramrod2Obj), in(firingDeviceObj), in(coverObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void an94GameCtrl::describeTouch() {
    const Condition isDeviceOn = !off(firingDeviceObj);
    const Condition isFiring([this] { return firingDeviceObj->isOnFire(); }, "a shot drives it");
    const Condition isHooked = is(cableEndObj, an94CableEnd::hooked);
    const Condition isStockFolded = is(stockObj, SideFoldingStock::folded);
    const Condition isGripAway = !in(gripObj);
    bar(stockObj, isTurnedOver);  // it folds to the side on which that lies
    // Where a bar begins with !off of its own part, it holds only while that is on the weapon;
    // once off, the part can be picked up whatever the others do.
    bar(caseObj, !off(caseObj) && is(stockObj, SideFoldingStock::swinging));
    bar(ramrod1Obj, !off(ramrod1Obj) && !isStockFolded);
    bar(ramrod2Obj, !off(ramrod2Obj) && (!off(ramrod1Obj) || !isStockFolded));
    bar(gripObj, !off(gripObj) && is(gripLockObj, LockLever::locked));
    bar(gripLockObj, is(gripLockObj, LockLever::open) && isGripAway);
    const Condition isDeviceBack = is(firingDeviceObj, {an94FiringDevice::home, an94FiringDevice::forwards});
    bar(coverLockObj, is(coverLockObj, LockLever::open) && !in(coverObj) && !isDeviceBack);
    bar(coverObj, in(coverObj) && is(coverLockObj, LockLever::locked));
    bar(bufferObj, !off(bufferObj) && isDeviceOn);
    bar(hammerObj, !off(hammerObj) && !off(bufferObj));
    // With the device in, a hand may draw the hooked carrier; otherwise the cable has to be
    // unhooked before the carrier can be taken.
    bar(slideObj, !off(slideObj) && (isFiring || (isHooked && !in(firingDeviceObj))));
    bar(wheelObj, !off(wheelObj) && isDeviceOn);
    // So the cable can be handled in one arrangement: device and pulley off, pusher and carrier
    // both in.
    bar(cableEndObj, isDeviceOn || !in(pusherObj) || !in(slideObj) || !off(wheelObj));
    bar(pusherObj, !off(pusherObj) && (isDeviceOn || isHooked || held(cableEndObj)));
    bar(dtkObj, {[this] { return dtkObj->isFlying(); }, "it flies"});
    // Once it has gone forward the selector, which then keeps it in, is hard to get at.
    const Condition isSelectorFirst = isGuided && is(firingDeviceObj, an94FiringDevice::home) &&
                                      in(gripObj) && !is(searPlateObj, FireSelector::automatic);
    // To unlock the cover is not enough: it has to be off before a device that is on can be taken
    // hold of.
    bar(firingDeviceObj, isSelectorFirst || isFiring ||
                             (isDeviceOn && (is(coverLockObj, LockLever::locked) || !off(coverObj))));
    bar(triggerObj, isGripAway);
    // A held trigger bars the selector, and the safety below, so neither changes in the middle of
    // a pull by hand.
    bar(searPlateObj, isGripAway || held(triggerObj) || !in(firingDeviceObj));
    bar(safetyObj, isGripAway || held(triggerObj) || !in(firingDeviceObj));
    bar(safetyObj, isStockFolded && !isTurnedOver);  // that lies over it
}
