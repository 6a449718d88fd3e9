#include "weapons/spas12/game.h"

COMPONENT(spas12HandGuard);
COMPONENT(spas12StockHook);
COMPONENT(spas12ActionLock);
COMPONENT(spas12GameCtrl);

void spas12HandGuard::describe(Legs& legs) {
    SlidingSwitch::describe(legs);
    legs.also(off).on(object->parent());
    legs.also(on).along(pumpBounds).on(action->object);
}

void spas12HandGuard::afterOnUpdate() {
    SlidingSwitch::afterOnUpdate();
    flash->flashType = isPump() ? FlameEmmiter::Silencer : FlameEmmiter::Default;
}

void spas12GameCtrl::describe() {
    describeAction();
    describeFeeding();
    describeSteps();
    describeOrder();
    describeStock();
    describeTouch();
}

void spas12GameCtrl::describeAction() {
    const Condition isCocked = !is(hammerObj, SearedHammer::free);
    pistonObj->gas = [this] { return handGuardObj->isPump() ? 0.0f : 1.0f; };
    // As a pump it comes back slowly, for a hand to lead it.
    const Condition isPump([this] { return handGuardObj->isPump(); }, "the pump works the bolt");
    const float pumpSpring = pistonObj->springSpeed / 10;
    pistonObj->sprungWhen = in(recoilSpringObj) && !isPump;
    pistonObj->way()
        .also(RailSlide::inside)
        .spring(Spring::toStart(pumpSpring).slowed().when(in(recoilSpringObj) && isPump));
    // A hand on the barrel opens the action a little, for its lock to let that go.
    pistonObj->drawnToMarkWhen =
        held(barrelObj) && off(magCapObj) && [this] { return opened() <= pistonObj->takeDownMark; };
    Legs& action = pistonObj->way();
    action.also(RailSlide::inside)
        .rearStop(lockPlay,
                  isCocked && is(safetyAutoObj, LockLever::locked) && is(safetyObj, SlidingSwitch::off));
    action.also(RailSlide::inside).rearStop(lockPlay, !is(tubePortObj, TubePort::idle));
    action.also(RailSlide::inside).frontStop(lifted, is(ammoInnerObj, ShellLifter::arriving));
    slideObj->sprungWhen = never;
    slideObj->worksWhen = !off(pistonObj);
    slideObj->way().also(RailSlide::inside).driven([this] { return opened(); }, !off(pistonObj));

    hammerObj->strikesWhen = in(barrelObj) && in(boltObj);
    triggerObj->safeWhen = is(safetyObj, SlidingSwitch::on);
    triggerObj->stoppedWhen = is(safetyAutoObj, LockLever::open);
    safetyObj->way().also(SlidingSwitch::off, SlidingSwitch::on).when(isCocked);
}

void spas12GameCtrl::describeFeeding() {
    constexpr float kPortOpen = 0.3f;  // further back the bolt covers the loading port,
    constexpr float kWindowOpen = 0.85f;
    tubePortObj->opensWhen =
        in(barrelObj) && is(pistonObj, RailSlide::inside) && [this] { return opened() < kPortOpen; };
    ammoInnerObj->opensWhen = [this] { return opened() > kWindowOpen; };
    const Condition isCutOff = held(cutOffBtnObj) || !in(magCapObj);
    ammoInnerObj->takesWhen = !isCutOff && [this] { return opened() > 0.94f; };
    ammoInnerObj->dropsWhen = held(carrierLatchObj) || ammoInnerObj->takesWhen;
    BulletEmmiterObj->feedsWhen = in(boltObj);
    BulletEmmiterObj->chambersWhen = in(barrelObj);
    carrierLatchObj->raisedByHandWhen = never;
    // Without its handle, which goes in at the front, it would only be in the way.
    carrierLatchObj->liftedWhen = in(handlerObj) && is(ammoInnerObj, ShellLifter::empty) &&
                                  !is(BulletEmmiterObj, BulletEmmiter::magazin) &&
                                  (is(magBulletsObj, TubeMagazine::empty) || isCutOff) &&
                                  [this] { return pistonObj->isWorking() && pistonObj->isBehindSlideStop(); };
}

void spas12GameCtrl::describeSteps() {
    comesApart(
        {magCapObj, barrelObj, handlerObj, pistonObj, recoilSpringObj, pistonRodObj, slideObj, boltObj});

    detachingSteps.step("emptied")
        .by({isChamberEmpty, is(magBulletsObj, TubeMagazine::empty), is(ammoInnerObj, ShellLifter::empty),
             is(tubePortObj, TubePort::idle)})
        .triedBy(!isUnfired)
        .wants({isUnfired});
    detachingSteps.step("cap off").by(off(magCapObj));
    detachingSteps.step("barrel off").by(off(barrelObj)).wants({any(BulletFiredObj)});
    detachingSteps.step("handle out").by(off(handlerObj));
    detachingSteps.step("action and bolt out")
        .by({off(pistonRodObj), off(recoilSpringObj), off(slideObj)})
        .wants({off(pistonObj), off(boltObj)});

    attachingSteps.step("bolt and action in")
        .by({in(pistonObj), in(recoilSpringObj)})
        .wants({isChamberEmpty, is(magBulletsObj, TubeMagazine::empty), is(ammoInnerObj, ShellLifter::empty),
                in(pistonRodObj), in(slideObj), in(boltObj)});
    attachingSteps.step("handle in").by(in(handlerObj));
    attachingSteps.step("barrel on").by(in(barrelObj)).wants({isUnfired});
    attachingSteps.step("cap on").by(in(magCapObj));
}

// What has to be on, or off, before a part comes off or goes on.
void spas12GameCtrl::describeOrder() {
    constexpr int kLoose = DetailDetachable::loose;
    constexpr int kTooMany = 6;
    const Condition isTubeFull([this] { return magBulletsObj->ammo_size >= kTooMany; }, "it is full");
    magCapObj->way()
        .also(ScrewedPart::screwed)
        .rearStop(capInWay, isTubeFull || !is(tubePortObj, TubePort::idle));
    magCapObj->goesOn().when(in(barrelObj));
    const Condition isUnlocked([this] { return opened() > 0.05f; }, "the bolt must be unlocked");
    const Condition isSelfLoader([this] { return !handGuardObj->isPump(); }, "the handguard must be forward");
    barrelObj->way()
        .also(LatchedPart::latched, LatchedPart::unlatched)
        .when(off(magCapObj) && isUnlocked && isSelfLoader)
        .then([this] {
            if (BulletEmmiterObj->state == BulletEmmiter::zatvor) BulletEmmiterObj->FallOut();
        });
    barrelObj->way()
        .also(kLoose, LatchedPart::unlatched)
        .when(is(pistonObj, RailSlide::inside) && in(handlerObj));

    handlerObj->canPass = !in(barrelObj);
    pistonObj->way()
        .also(RailSlide::inside, RailSlide::onRails)
        .held()
        .when(off(handlerObj) && off(barrelObj));
    pistonObj->way()
        .also(kLoose, RailSlide::onRails)
        .when(off(barrelObj) && in(boltObj) && in(slideObj) && in(pistonRodObj));
    // Let go on its way the rod goes on to the nearer end.
    pistonRodObj->way()
        .also(TurnedPart::onRail)
        .spring(Spring::toStart(1).when([this] { return pistonRodObj->way().progress() < 0.5f; }))
        .spring(Spring::toEnd(1));
    recoilSpringObj->way().also(kLoose, 0).when(off(pistonObj) && off(barrelObj));
    slideObj->way().also(RailSlide::inside, RailSlide::onRails).when(off(pistonObj) && off(boltObj));
    slideObj->way().also(kLoose, RailSlide::onRails).when(off(pistonObj));
    boltObj->way().also(kLoose, 0).when(in(slideObj));
    // A hand on either works the action.
    for (DetailDetachable* part : std::initializer_list<DetailDetachable*>{slideObj, boltObj})
        part->way().go(0, 0).held().anyPush().when(!off(pistonObj)).passTo(pistonObj);
}

// Stock, shoulder piece and hook keep out of each other's way.
void spas12GameCtrl::describeStock() {
    const Condition isHookOut = is(stockHookObj, TurnedPart::onRail);
    const Condition isButtInWay = is(stockObj, FoldingStock::folded) && isHookOut;
    const Condition isFlat = is(stockObj, FoldingStock::folded) && is(stockButtObj, FoldingStock::folded);
    stockButtObj->way().also(FoldingStock::unfolded).rearStop(buttInWay, isButtInWay);
    stockButtObj->way().also(FoldingStock::unfolded, FoldingStock::folded).when(!isButtInWay);
    stockObj->way().also(FoldingStock::unfolded, FoldingStock::folded).then([this, isHookOut] {
        if (isHookOut() && stockButtObj->state == FoldingStock::folded)
            stockButtObj->way().take(FoldingStock::unfolded);
    });
    stockHookObj->way().also(TurnedPart::locked).rearStop(hookInWay, isFlat);
    stockHookObj->way().also(DetailDetachable::loose, TurnedPart::onRail).when(!isFlat);
}

void spas12GameCtrl::describeTouch() {
    const Condition isFireback = pistonObj->drivenBack();
    const Condition isActionIn = !off(pistonObj);
    const Condition isClosed([this] { return pistonObj->isOnFirePosition(); }, "the bolt is closed");
    bar(stockObj, !isFiringGame);
    bar(stockButtObj, !isFiringGame);
    bar(stockHookObj, !isFiringGame);
    bar(barrelObj, in(barrelObj) && (!off(magCapObj) || !is(tubePortObj, TubePort::idle)));
    // Its button hands it the finger; otherwise it is the action that one holds by it, or the receiver.
    bar(handGuardObj, {[this] { return !handGuardObj->touchedDownByOther; }, "its catch is not pressed"});
    bar(handGuardSelectorObj, !isFiringGame || !isClosed || isFireback || !in(barrelObj));
    const Condition isPumped([this] { return handGuardObj->isPump(); }, "the pump works the bolt");
    bar(pistonObj, isActionIn && (isFireback || (!off(barrelObj) && !isPumped && !held(pistonObj))));
    bar(recoilSpringObj, !off(recoilSpringObj) && isActionIn);
    bar(pistonRodObj, !off(pistonRodObj) && isActionIn);
    bar(slideObj, !off(slideObj) && (isFireback || (!isActionIn && !off(boltObj))));
    bar(boltObj, !off(boltObj) && isFireback);
    bar(safetyObj, held(triggerObj));
    bar(triggerObj, held(safetyObj) || !is(tubePortObj, TubePort::idle));
    bar(tubePortObj, {[this] { return !tubePortObj->allowTouch(); }, "nothing can go in there"});
    bar(ammoInnerObj, {[this] { return !ammoInnerObj->allowTouch(); }, "nothing can go in there"});
}
