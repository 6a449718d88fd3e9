/*
 * Sets the rules of the SVT-40: what its action, trigger group, handguard and gas system need
 * before a part may move, then the steps of both lessons and what a hand may not touch. Parts that
 * cover each other form a chain through liesUnder, from the bayonet over the cleaning rod, ring,
 * upper cover, wood and piston rod down to the pusher. The goesOn conditions run the same chain
 * the other way, so a new part has to be fitted into both. Some rules apply in the firing game
 * alone, where a telescope may be mounted.
 */
#include "weapons/svt40/game.h"

#include "core/parts/fingers.h"

COMPONENT(svt40Flap);
COMPONENT(svt40GameCtrl);

void svt40GameCtrl::describe() {
    describeAction();
    describeTriggerGroup();
    describeHandguard();
    describeGasSystem();
    describeSteps();
    describeTouch();
}

void svt40GameCtrl::describeAction() {
    // A carrier that is off counts as home too, so the receiver cover is not locked out by an
    // empty rifle; the recoil spring asks for the carrier separately.
    const Condition isCarrierHome([this] { return slideObj->isOff() || slideObj->isOnFirePosition(); },
                                  "the bolt carrier must be closed");
    const Condition isClipIn = !off(clip1Obj) || !off(clip2Obj);
    // Outside the firing game this holds whatever the scope does.
    const Condition isScopeOff = !isFiringGame || off(scopeObj);
    // The spring drives the carrier only while it is in, so cover and spring have to be off before
    // the carrier may leave.
    slideObj->canLeave = off(receiverCoverObj) && off(recoilObj);
    slideObj->sprungWhen = in(recoilObj);
    slideObj->goesOn().when(in(boltObj));
    recoilObj->liesUnder(receiverCoverObj);
    recoilObj->goesOn().when(in(slideObj) && isCarrierHome);
    receiverCoverObj->way()
        .also(WindingPart::seated, WindingPart::seated + 1)
        .when(isCarrierHome && isScopeOff);
    receiverCoverObj->goesOn().when(isCarrierHome && isScopeOff);
    BulletEmmiterObj->feedsWhen = in(boltObj);

    // A clip fits only over a carrier that waits at the rear, and then keeps it there.
    slideStopObj->liftedWhen = isClipIn;
    clip1Obj->goesIn = clip2Obj->goesIn =
        in(receiverCoverObj) &&
        Condition(
            [this] {
                // There are two ways to be open: the stop holds the carrier, or the recoil spring
                // is out and the carrier simply stays behind the stop, as nothing drives it
                // forward.
                return slideObj->isInside() &&
                       (slideObj->isHeldOpen || (recoilObj->isOff() && slideObj->isBehindSlideStop()));
            },
            "the bolt must be open");
}

void svt40GameCtrl::describeTriggerGroup() {
    constexpr float kSpringsOpen = 60;  // degrees for each second
    constexpr float kFreed = 0.8f;      // so far its spring opens it
    const Condition isGroupIn = in(trGrdObj);
    // The spring works only in the last fifth of the way to closed. A group let go at 0.9 is
    // turned back towards fromAngle at 60 degrees a second until it is at 0.8, where it stays.
    trGrdObj->way()
        .also(HingedPart::lifted)
        .spring(Spring::turnTo(trGrdObj->fromAngle, kSpringsOpen).when([this] {
            return trGrdObj->travelled() > kFreed;
        }));
    // Nobody holds it there but by its button, and who only clicks that takes hold of the group next. Opened
    // in a tutorial before its time, it would make each next step a wrong one.
    trGrdObj->way()
        .go(HingedPart::closed, HingedPart::lifted)
        .held()
        .anyPush()
        .when({[this] { return !fingers()->isTapping(*trGrdObj) && !isOfNoUse(*trGrdObj); },
               "its button must be held"})
        .placed(kFreed)
        .sound(trGrdObj->soundOut1);
    // The magazine needs the group, and the button of the group needs the magazine gone, so the
    // magazine goes in last and comes out first.
    magObj->goesOn().when(isGroupIn);
    static constexpr float kShut = 0;
    const Condition isCarrierAtRear(
        [this] { return slideObj->isInside() && slideObj->getOpenPercent() > 0.97f; },
        "the bolt carrier pushes it out");
    // A carrier that is more than 0.97 open leaves the button no travel at all, so the group
    // cannot be released under it.
    trGrdLockBtnObj->way().also(ReleaseButton::out).rearStop(kShut, isCarrierAtRear);
    trGrdLockBtnObj->way()
        .also(ReleaseButton::out, ReleaseButton::pressed)
        .when(off(magObj) && !isCarrierAtRear);
    // The sight leaves the open flap no room.
    trGrdLockCoverObj->way()
        .go(LockLever::open, LockLever::locked)
        .notHeld()
        .anyPush()
        .when(isFiringGame && !off(scopeObj))
        .sound(trGrdLockCoverObj->soundToggle);
    // The hammer sits in the group, so it can be reached as soon as the group is not fully in,
    // even while it hangs open.
    hammerObj->isExposed = !isGroupIn;
    hammerObj->strikesWhen = in(boltObj);
}

void svt40GameCtrl::describeHandguard() {
    constexpr float kFallsShut = 180;
    static constexpr float kBayonetStop = 0.3f;  // so far the ring goes on its last path
    const Condition isRodInPlace = !is(pistonRodObj, GasRod::comingOut);
    // Neither on nor off: the ring is somewhere on its path, where it would collide with the
    // cleaning rod or the bayonet, so both wait for it.
    const Condition isRingOnItsWay = !in(ringObj) && !off(ringObj);
    ringObj->liesUnder(ramrodObj);
    // With the bayonet on, the ring gets only 0.3 of its last path and so cannot come off past it.
    ringObj->way().also(ringObj->lastPath()).rearStop(kBayonetStop, !off(bayonetObj));
    ringObj->goesOn().when(off(bayonetObj) && in(coverUpObj));
    coverUpObj->liesUnder(ringObj);
    coverUpObj->way().also(HingedPart::lifted).spring(Spring::turnTo(coverUpObj->toAngle, kFallsShut));
    // The wood goes on first, then the upper cover, then the ring; a piston rod that is halfway
    // out would stand in the way of the first two.
    coverUpObj->goesOn().when(in(coverWoodObj) && isRodInPlace);
    coverWoodObj->liesUnder(coverUpObj);
    coverWoodObj->goesOn().when(isRodInPlace);
    ramrodObj->liesUnder(bayonetObj);
    ramrodObj->goesOn().when(!isRingOnItsWay);
    bayonetObj->goesOn().when(!is(ramrodObj, CleaningRod::drawn) && !isRingOnItsWay);
}

void svt40GameCtrl::describeGasSystem() {
    // The piston can be reached only after the upper cover and the piston rod are gone, so on the
    // way back it has to go in before the rod.
    pistonObj->isUncovered = off(coverUpObj) && off(pistonRodObj);
    pistonObj->way().also(GasPiston::comingOut).spring(Spring::toStart(1));
    pistonRodObj->liesUnder(coverWoodObj);
    pistonRodObj->goesOn().when(in(pusherObj));
    pusherObj->liesUnder(pistonRodObj);
    // The pusher lies deepest: the wood has to be off for it, and the piston rod then waits until
    // it is in.
    pusherObj->goesOn().when(off(coverWoodObj));
}

void svt40GameCtrl::describeSteps() {
    comesApart({magObj, receiverCoverObj, recoilObj, slideObj, boltObj, ramrodObj, trGrdObj, ringObj,
                coverUpObj, coverWoodObj, pistonRodObj, pistonObj, pusherObj});

    detachingSteps.step("magazine out").by(off(magObj));
    detachingSteps.step("chamber cleared").by(isChamberEmpty).wants({isUnfired});
    // The spring ends the step because it lies under the cover and so comes out second.
    detachingSteps.step("cover and recoil spring off").by(off(recoilObj)).wants({off(receiverCoverObj)});
    detachingSteps.step("carrier and bolt out").by(off(boltObj)).wants({off(slideObj)});
    // Both parts end this step together and neither waits for the other, so they may come out in
    // either order.
    detachingSteps.step("trigger group and cleaning rod out").by({off(ramrodObj), off(trGrdObj)});
    detachingSteps.step("handguard off").by(off(coverWoodObj)).wants({off(ringObj), off(coverUpObj)});
    detachingSteps.step("gas parts out").by({off(pistonObj), off(pusherObj)}).wants({off(pistonRodObj)});

    // The order inside the step follows from the rules above: pusher and piston first, the piston
    // rod last, as it needs the one and closes in the other.
    attachingSteps.step("gas parts in")
        .by({in(pistonRodObj), in(pistonObj), in(pusherObj)})
        .wants({isUnfired, isChamberEmpty});
    attachingSteps.step("handguard on").by(in(ringObj)).wants({in(coverUpObj), in(coverWoodObj)});
    attachingSteps.step("trigger group and cleaning rod in").by({in(ramrodObj), in(trGrdObj)});
    // The carrier goes on only with the bolt in it, so the carrier ends the step.
    attachingSteps.step("bolt and carrier in").by(in(slideObj)).wants({in(boltObj)});
    attachingSteps.step("recoil spring and cover on").by({in(receiverCoverObj), in(recoilObj)});
    attachingSteps.step("magazine in").by(in(magObj));
}

void svt40GameCtrl::describeTouch() {
    const Condition isFireback = slideObj->drivenBack();
    const Condition isPistonDriven([this] { return pistonObj->isOnFire || pistonObj->isFlying(); },
                                   "the gas drives the piston");
    const Condition isClipIn = !off(clip1Obj) || !off(clip2Obj);
    const Condition isGroupOut = !in(trGrdObj);
    // Carrier, receiver cover and recoil spring press on each other, so a hand on the cover or the
    // spring bars the carrier. A part that is off bars nothing, even in the hand.
    bar(slideObj,
        !off(slideObj) && (isFireback || isClipIn || (held(receiverCoverObj) && !off(receiverCoverObj)) ||
                           (held(recoilObj) && !off(recoilObj))));
    bar(receiverCoverObj, !off(receiverCoverObj) && (isClipIn || (held(slideObj) && !off(slideObj))));
    bar(trGrdLockCoverObj, is(trGrdLockCoverObj, LockLever::locked) && isFiringGame && !off(scopeObj));
    bar(trGrdLockBtnObj, is(trGrdLockCoverObj, LockLever::locked));
    bar(ramrodBtnObj, !off(bayonetObj));
    // The upper cover, the driving gas and a piston rod on its way out each hold the piston; one
    // that is off stays free to handle.
    bar(pistonObj,
        !off(pistonObj) && (!off(coverUpObj) || isPistonDriven || is(pistonRodObj, GasRod::comingOut)));
    // Trigger and safety bar each other while held, so that they cannot be moved against each
    // other, and both are dead while the group is out or hanging open.
    bar(triggerObj, held(safetyObj) || isGroupOut);
    bar(safetyObj, held(triggerObj) || isGroupOut);
}
