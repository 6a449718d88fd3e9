/*
 * Lays down when each part of the AUG may move, come off, go on or work, and in which order the
 * player takes it apart and puts it together. describe() builds conditions from the states of
 * parts and hands them to the parts they govern; they are asked again whenever needed, so they
 * follow the game. Together they form chains: barrel before receiver, and latch before butt before
 * hammer group. One effect comes during play, when a shot pushes out a butt that nothing pins.
 */
#include "weapons/aug/game.h"

COMPONENT(augSlide);
COMPONENT(augChargingHandle);
COMPONENT(augGameCtrl);

void augSlide::endRecoil() {
    RailSlide::endRecoil();
    // With the latch in, the recoil ends here. The group is unlatched only if it still is latched,
    // as an earlier shot or a hand may have freed it.
    if (butt->isPinned()) return;
    butt->onShot();
    if (hammerGroup->isLatched()) hammerGroup->Unlatch();
}

void augGameCtrl::describe() {
    describeSteps();
    describeTouch();

    const Condition isReceiverOff = off(receiverObj);
    const Condition isReceiverOn = in(receiverObj);
    slideObj->way().also(RailSlide::inside, RailSlide::onRails).when(isReceiverOff);
    slideObj->goesOn().when(isReceiverOff);
    slideObj->drawnHomeWhen = !isReceiverOff;
    reloaderObj->reachesSlide = !isReceiverOff;
    boltCatchObj->holdsWhen = isReceiverOn;
    gasPistonObj->getsGas = in(barrelObj);

    receiverLockObj->way()
        .also(ReleaseButton::out, ReleaseButton::pressed)
        .when(off(barrelObj) && is(reloaderObj, ChargingHandle::inNotch));
    // "Not off" asks less than in(): a carrier just set on its rails will do.
    receiverObj->goesOn().when(!off(slideObj));
    barrelObj->goesOn().when(isReceiverOn);

    // Group, butt and latch go in one after the other, each waiting for the one before. The group
    // comes free again only with the butt off and the hammer not down.
    buttObj->isPinned = in(usmLockObj);
    buttObj->goesOn().when(in(usmObj));
    usmLockObj->goesOn().when(in(buttObj));
    usmObj->way()
        .also(LatchedPart::latched, LatchedPart::unlatched)
        .when(off(buttObj) && !is(hammerObj, PulledHammer::free));

    triggerObj->safeWhen = is(safetyObj, SlidingSwitch::on);
    hammerObj->isExposed = isReceiverOff || !in(usmObj);
    hammerObj->strikesWhen = isReceiverOn && in(barrelObj) && in(usmObj);
    BulletEmmiterObj->feedsWhen = isReceiverOn;
    // Without the barrel there is no chamber to feed, so a round that left with it isn't replaced.
    BulletEmmiterObj->chambersWhen = in(barrelObj);
}

void augGameCtrl::describeSteps() {
    comesApart({magazineObj, barrelObj, receiverObj, slideObj, usmLockObj, buttObj, usmObj});

    detachingSteps.step("magazine out").clip("aug_disMag").by(off(magazineObj));
    detachingSteps.step("chamber cleared").clip("aug_disCheck").by(isChamberEmpty);
    detachingSteps.step("barrel out").clip("aug_disBarrel").by(off(barrelObj));
    detachingSteps.step("receiver off").clip("aug_disReceiver").by(off(receiverObj));
    detachingSteps.step("carrier out").clip("aug_disSlide").by(off(slideObj));
    detachingSteps.step("hammer group out")
        .clip("aug_disUSM")
        .by(off(usmObj))
        .wants({off(usmLockObj), off(buttObj)});

    // The latch alone proves this step done, since it can't go in without the butt, nor the butt
    // without the group. The wants lead there in that order.
    attachingSteps.step("hammer group locked in")
        .clip("aug_assUSM")
        .by(in(usmLockObj))
        .wants({isChamberEmpty, in(usmObj), in(buttObj)});
    attachingSteps.step("carrier in").clip("aug_assSlide").by(!off(slideObj));
    attachingSteps.step("receiver on").clip("aug_assReceiver").by(in(receiverObj));
    attachingSteps.step("barrel in").clip("aug_assBarrel").by(in(barrelObj));
    attachingSteps.step("magazine in").clip("aug_assMag").by(in(magazineObj));
}

void augGameCtrl::describeTouch() {
    const Condition isDriven([this] { return slideObj->isDriven(); }, "a shot drives it");
    bar(slideObj, !off(slideObj) && !off(receiverObj));
    bar(receiverObj, in(receiverObj));
    bar(reloaderObj, !in(receiverObj) || isDriven);
    bar(barrelObj, in(barrelObj));
    // Even with the latch out the butt is barred while a shot drives the carrier, as the end of
    // that recoil throws it out.
    bar(buttObj, !off(buttObj) && (in(usmLockObj) || isDriven));
    bar(usmObj, in(usmObj) && !off(buttObj));
    bar(triggerObj, held(safetyObj));
    bar(safetyObj, held(triggerObj));
}
