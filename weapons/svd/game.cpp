/*
 * Sets the rules of the SVD once, as conditions that are asked again while the game runs.
 * describe() goes through four groups: the steps of taking apart and putting together, the parts a
 * hand may not move at the moment, the stops and springs of the action, and the order in which
 * parts go on and come off. A condition made from a lambda carries the words that explain a
 * refusal. Many rules come in pairs that lock each other, so a change to one part's order usually
 * needs a look at its bar and its step as well.
 */
#include "weapons/svd/game.h"

COMPONENT(svdGameCtrl);

void svdGameCtrl::describe() {
    describeSteps();
    describeTouch();
    describeAction();
    describeOrder();
}

void svdGameCtrl::describeSteps() {
    const Condition isRingOpen = is(handGuardLockObj, SlidingSwitch::on);
    // The cover lock, the safety and the two handguard locks are left out of this list, because
    // being in or off does not describe them well enough; they are added by hand below.
    comesApart({magazineObj, psoObj, cheekObj, coverObj, boltCarrierObj, boltObj, usmObj, handGuardRObj,
                handGuardLObj, pistonObj, pusherObj, pusherSpringObj});
    // The safety counts as fitted in whatever position it has on the rifle, so a lever on single
    // does not keep the rifle from being complete.
    assembled.insert(assembled.end(),
                     {in(coverLockObj), !off(selectorObj), in(handGuardFlagObj), in(handGuardLockObj)});
    // The cover lock, the lever and the ring stay on the rifle, so for them open stands in for
    // off.
    stripped.insert(stripped.end(), {is(coverLockObj, LockLever::open), off(selectorObj),
                                     is(handGuardFlagObj, LockLever::open), isRingOpen});

    detachingSteps.step("magazine out").clip("svd_disMag").by(off(magazineObj));
    detachingSteps.step("chamber cleared").clip("svd_disCheck").by(isChamberEmpty);
    detachingSteps.step("telescope off").clip("svd_disPSO").by(off(psoObj));
    detachingSteps.step("cheek rest off").clip("svd_disCheek").by(off(cheekObj));
    detachingSteps.step("cover off")
        .clip("svd_disCover")
        .by(off(coverObj))
        .wants({is(coverLockObj, LockLever::open)});
    detachingSteps.step("carrier out").clip("svd_disBoltCarrier").by(off(boltCarrierObj));
    detachingSteps.step("bolt out").clip("svd_disBolt").by(off(boltObj));
    detachingSteps.step("trigger group out").clip("svd_disUSM").by(off(usmObj)).wants({off(selectorObj)});
    detachingSteps.step("handguards off")
        .clip("svd_disHandGuard")
        .by({off(handGuardRObj), off(handGuardLObj)})
        .wants({is(handGuardFlagObj, LockLever::open), isRingOpen});
    // The spring ends the step because it comes out last: the rod leaves its seat only once the
    // piston is off, and the spring lies under the rod.
    detachingSteps.step("gas system out")
        .clip("svd_disPiston")
        .by(off(pusherSpringObj))
        .wants({off(pistonObj), off(pusherObj)});

    attachingSteps.step("gas system in")
        .clip("svd_assPiston")
        .by({in(pusherObj), in(pistonObj), in(pusherSpringObj)})
        .wants({isChamberEmpty});
    // The lever ends the step because it cannot be closed before the ring, and the ring cannot be
    // moved before both halves are on.
    attachingSteps.step("handguards on")
        .clip("svd_assHandGuard")
        .by(in(handGuardFlagObj))
        .wants({in(handGuardRObj), in(handGuardLObj), in(handGuardLockObj)});
    attachingSteps.step("trigger group in")
        .clip("svd_assUSM")
        .by(is(selectorObj, PinSelector::safe))
        .wants({in(usmObj)});
    // This asks only that the safety is on the rifle, not that it is on safe, so turning it to
    // single after the last step spoils nothing.
    attachingSteps.step("bolt in its carrier").clip("svd_assBolt").by(in(boltObj)).wants({!off(selectorObj)});
    attachingSteps.step("carrier in").clip("svd_assBoltCarrier").by(in(boltCarrierObj));
    attachingSteps.step("cover locked").clip("svd_assCover").by(in(coverLockObj)).wants({in(coverObj)});
    attachingSteps.step("cheek rest on").clip("svd_assCheek").by(in(cheekObj));
    attachingSteps.step("telescope on").clip("svd_assPSO").by(in(psoObj));
    attachingSteps.step("magazine in").clip("svd_assMag").by(in(magazineObj));
}

void svdGameCtrl::describeTouch() {
    const Condition isRingOpen = is(handGuardLockObj, SlidingSwitch::on);
    const Condition isGuarded = !off(handGuardRObj) || !off(handGuardLObj);
    const Condition isFiring([this] { return boltCarrierObj->isFireback || pistonObj->isOnFire; },
                             "a shot drives it");
    const Condition isCarrierHeld = in(boltCarrierObj) && held(boltCarrierObj);
    bar(coverObj, in(coverObj) && in(coverLockObj));
    bar(coverLockObj, !in(coverLockObj) && !in(coverObj));
    // Lever and ring lock each other: the lever cannot close over an open ring, a closed lever
    // holds the closed ring, and the ring stays as it is while a half is off.
    bar(handGuardFlagObj, !in(handGuardFlagObj) && isRingOpen);
    bar(handGuardLockObj, in(handGuardLockObj) && in(handGuardFlagObj));
    bar(handGuardLockObj, off(handGuardRObj) || off(handGuardLObj));
    // A closed ring holds both halves; a hand that tries one is told "guardRing must not be in".
    for (RailPart* half : {handGuardRObj, handGuardLObj})
        bar(half, !off(half) && in(handGuardLockObj));
    bar(pistonObj, !off(pistonObj) && (isGuarded || isFiring));
    // The rod pushes the carrier, so whichever of the two is taken first bars the other; two hands
    // would otherwise drive one motion.
    bar(pusherObj, !off(pusherObj) && (isGuarded || isFiring || isCarrierHeld));
    bar(boltCarrierObj, in(boltCarrierObj) && (isFiring || (in(pusherObj) && held(pusherObj))));
    bar(usmObj, in(usmObj) && !off(selectorObj));
    bar(triggerObj, off(selectorObj));
}

void svdGameCtrl::describeAction() {
    const Condition isSafe = is(selectorObj, PinSelector::safe);
    // With the hammer down both this stop and the next one apply, and the carrier is expected to
    // end at hammerStop. Once the hammer is cocked only safeStop is left.
    boltCarrierObj->way()
        .also(LiftedSlide::inside)
        .rearStop(boltCarrierObj->hammerStop, isSafe && is(hammerObj, SearedHammer::free));
    boltCarrierObj->way().also(LiftedSlide::inside).rearStop(boltCarrierObj->safeStop, isSafe);
    // The recoil spring sits in the cover, so without the cover nothing drives the carrier
    // forward.
    boltCarrierObj->sprungWhen = !off(coverObj);
    selectorObj->isCovered = !off(coverObj);
    // The margin lets the lever pass a carrier that rests on the stop itself: with safeStop at
    // 0.3, a carrier at 0.305 is no hindrance, but one at 0.32 is.
    selectorObj->isBoltInWay = {[this] {
                                    const float open = boltCarrierObj->getOpenPercent();
                                    return boltCarrierObj->isInside() &&
                                           open > boltCarrierObj->safeStop + 0.01f;
                                },
                                "the carrier is drawn back"};
    // The rod has to be lowered or off as well: while it is seated it closes the piston in, even
    // with both handguards gone.
    pistonObj->isUncovered = off(handGuardRObj) && off(handGuardLObj) && !in(pusherObj);
    hammerObj->isExposed = !in(usmObj);
    hammerObj->strikesWhen = BulletEmmiterObj->feedsWhen = in(boltObj);
}

void svdGameCtrl::describeOrder() {
    constexpr float kShut = 720;
    // True only at the two ends, so a part that is halfway on or off holds up whatever waits for
    // it.
    const auto isIdle = [](const DetailDetachable* part) { return in(part) || off(part); };
    const Condition isCarrierHome(
        [this] { return boltCarrierObj->isInside() && boltCarrierObj->getOpenPercent() < 0.1f; },
        "the bolt carrier must be closed");

    Legs& cover = coverObj->way();
    // The telescope sits over the cover, and the cover carries the spring, so it opens only with
    // the telescope off and the carrier less than a tenth open.
    cover.also(HingedPart::closed, HingedPart::lifted).when(off(psoObj) && isCarrierHome);
    cover.also(HingedPart::lifted).spring(Spring::turnTo(coverObj->toAngle, kShut));
    coverObj->goesOn().when(off(psoObj) && isCarrierHome && !is(selectorObj, PinSelector::comingOut));

    // The lever on safe would keep a carrier out, and one that is put in catches a carrier behind it.
    boltCarrierObj->canLeave = off(coverObj);
    boltCarrierObj->goesOn().when(isIdle(boltObj)).then([this] {
        if (selectorObj->AttachedPhase == PinSelector::safe) selectorObj->way().take(PinSelector::single);
    });
    // A lever that goes in on safe pushes forward a carrier that stands behind its stop. With
    // safeStop at 0.3 and the carrier at 0.5 it is pushed by 0.2; at 0.3 or less it is left alone.
    selectorObj->way().also(PinSelector::comingOut, PinSelector::safe).then([this] {
        const float behind = boltCarrierObj->getOpenPercent() - boltCarrierObj->safeStop;
        if (behind > 0) boltCarrierObj->PushByForwardAssist(behind);
    });

    // The safety holds the trigger group, so it goes in after the group and before the cover.
    selectorObj->goesOn().when(off(coverObj) && in(usmObj));
    usmObj->way().also(HingedPart::closed, HingedPart::lifted).when(off(selectorObj) && off(magazineObj));
    usmObj->goesOn().when(off(magazineObj));
    // A hand on the catch of a loose trigger group has that.
    magazineObj->magLockObj->way().go(0, 0).held().anyPush().when(off(usmObj)).passTo(usmObj);
    magazineObj->goesOn().when(isIdle(usmObj));
    magazineObj->fallOutWhenLetGo();

    for (RailPart* half : {handGuardRObj, handGuardLObj})
        half->goesOn().when(is(handGuardLockObj, SlidingSwitch::on) && isIdle(pistonObj) &&
                            isIdle(pusherObj));
    psoObj->way().also(ClampedSight::onRail).slidingHome(1);
    pistonObj->way().also(GasPiston::comingOut).slidingHome(1);
    // Together with the rule for the piston this fixes the order of assembly: spring, rod, then
    // piston past the lowered rod, and the handguards last.
    pusherObj->goesOn().when(off(handGuardRObj) && off(handGuardLObj) && off(pistonObj));
    pusherSpringObj->liesUnder(pusherObj);
}
