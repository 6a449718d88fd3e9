#include "weapons/win1873/game.h"

#include "core/mechanisms/followers/chain.h"

COMPONENT(win1873GameCtrl);

void win1873GameCtrl::describe() {
    describeAction();
    describeFeeding();
    describeSteps();
    describeOrder();
    describeTouch();
}

float win1873GameCtrl::drawnByLinks() const {
    const win1873Geared& link = *(in(linkRObj)() ? linkRObj : linkLObj);
    const Object* travel = slideObj->AttachedBounds;
    const float length = glm::distance(link.front->position(), link.front->child(0)->position());
    // One that is being drawn off its pin draws nothing along.
    const Vec3 aside = link.object->position() - link.AttachedBounds.front()->position();
    return 1 - shareOnLink(link.front->position() - aside, length, travel->child(0)->position(),
                           travel->position());
}

void win1873GameCtrl::describeAction() {
    constexpr float kClosed = 0.015f;  // so far the plunger lets the trigger go
    const Condition isLinked = !off(linkRObj) || !off(linkLObj);
    const Condition isLocked = is(leverLockObj, win1873LeverLock::engaged);
    const auto opened = [this] { return leverObj->getPercent(); };
    linkRObj->moved = linkLObj->moved = opened;
    carrierObj->lever = opened;
    carrierLeverObj->moved = [this] { return carrierObj->raised; };
    // Nothing springs it. But put in and let go at the rear, it would lie away from the holes of its pins.
    slideObj->sprungWhen =
        !isLinked && Question([this] { return startsStripped() || gameMode == detaching_attaching2; });
    // Without its links a shot throws the bolt back.
    slideObj->gas = [isLinked] { return isLinked() ? 0.0f : 1.0f; };
    slideObj->way().also(LiftedSlide::inside).driven([this] { return drawnByLinks(); }, isLinked);
    dustCoverObj->isPushed = is(slideObj, LiftedSlide::inside);

    leverObj->closesWhen = triggerObj->isWorked() || isLocked;
    leverObj->lockedWhen = isLocked;
    const Condition isHalfRaised([this] { return carrierObj->raised > 0.38f && carrierObj->raised < 0.97f; },
                                 "the carrier is half raised");
    leverObj->jamsWhen = is(BulletLifterObj, ShellLifter::resting) && isHalfRaised;
    const Condition isOpen([opened] { return opened() > kClosed; }, "the lever is open");
    triggerObj->stoppedWhen = isOpen;
    triggerObj->connectedWhen = !isOpen;
    hammerObj->strikesWhen = in(strikerObj) && in(gripObj);
    hammerObj->underSlideWhen = !off(strikerObj);  // by which the bolt cocks it
    hammerObj->catchesWhen = in(gripObj);
}

void win1873GameCtrl::describeFeeding() {
    const Question isDown = [this] { return carrierObj->raised < 0.01f; };
    const Condition isPlateOn = in(plateRObj);
    BulletInserterObj->opensWhen = isPlateOn && (!off(linkRObj) || !off(linkLObj)) && isDown;
    BulletInserterObj->opensFully = !isPlateOn && isDown;
    BulletLifterObj->seatedWhen = in(carrierObj);
    BulletLifterObj->takesWhen = is(BulletInserterObj, TubePort::idle) && isDown;
    BulletEmmiterObj->feedsWhen = is(BulletEmmiterObj, BulletEmmiter::magazin) ||
                                  Question([this] { return carrierObj->raised > 0.97f; });
}

void win1873GameCtrl::describeSteps() {
    comesApart({plateScrewObj, plateRObj,     plateLObj,    linkRObj,        linkLObj,
                leverScrewObj, pinCObj,       leverObj,     carrierLeverObj, carrierObj,
                gripScrew1Obj, gripScrew2Obj, stockObj,     gripScrewRObj,   gripScrewLObj,
                gripObj,       pinFObj,       retracterObj, strikerObj,      slideObj});

    assembled.push_back(in(pinBObj));

    detachingSteps.step("emptied").by({isChamberEmpty, is(BulletLifterObj, ShellLifter::empty),
                                       is(BulletsMagObj, TubeMagazine::empty),
                                       is(BulletInserterObj, TubePort::idle)});
    // The screws of stock and tang may come out whenever one likes; link pin and retractor, once the plates
    // are off.
    detachingSteps.step("side plates and links off")
        .by({off(linkRObj), off(linkLObj)})
        .wants({off(plateScrewObj), off(plateRObj), off(plateLObj), any(gripScrew1Obj), any(gripScrew2Obj),
                any(gripScrewRObj), any(gripScrewLObj)});
    detachingSteps.step("lever and carrier out")
        .by(off(carrierObj))
        .wants({off(leverScrewObj), off(pinCObj), off(leverObj), off(carrierLeverObj), any(pinFObj),
                any(retracterObj)});
    detachingSteps.step("stock off").by(off(stockObj));
    detachingSteps.step("tang off").by(off(gripObj));
    detachingSteps.step("bolt out")
        .by(off(slideObj))
        .wants({off(pinFObj), off(retracterObj), off(strikerObj)});

    attachingSteps.step("bolt in")
        .by(in(pinFObj))
        .wants({isChamberEmpty, is(BulletLifterObj, ShellLifter::empty), in(slideObj), in(strikerObj),
                in(retracterObj)});
    attachingSteps.step("tang on").by({in(gripScrewRObj), in(gripScrewLObj)}).wants({in(gripObj)});
    attachingSteps.step("stock on").by({in(gripScrew1Obj), in(gripScrew2Obj)}).wants({in(stockObj)});
    attachingSteps.step("lever and carrier in")
        .by({in(leverScrewObj), in(pinCObj)})
        .wants({in(leverObj), in(carrierLeverObj), in(carrierObj)});
    attachingSteps.step("links and side plates on")
        .by(in(plateScrewObj))
        .wants({in(plateRObj), in(plateLObj), in(linkRObj), in(linkLObj)});
}

// What has to be on, or off, before a part goes on.
void win1873GameCtrl::describeOrder() {
    constexpr int kLoose = DetailDetachable::loose;
    leverObj->comesOffWhen = off(leverScrewObj) && off(linkRObj) && off(linkLObj) && off(pinCObj);
    plateScrewObj->way().also(kLoose, 0).when(in(plateRObj) && in(plateLObj));
    leverScrewObj->way().also(kLoose, 0).when(in(leverObj));
    pinCObj->way().also(kLoose, 0).when(off(plateRObj) && in(leverObj));
    pinBObj->way().also(kLoose, 0).when(off(plateRObj));
    const Condition areHinged = in(leverObj) && in(pinBObj) && in(pinCObj) && in(pinFObj);
    linkRObj->way().also(kLoose, 0).when(off(plateRObj) && areHinged);
    linkLObj->way().also(kLoose, 0).when(off(plateLObj) && areHinged);
    leverObj->way().also(kLoose, win1873Lever::leaving).when(in(gripObj) && in(carrierLeverObj));
    carrierLeverObj->way().also(kLoose, 0).when(in(gripObj) && in(carrierObj));
    carrierObj->way().also(kLoose, win1873Carrier::leaving).when(off(carrierLeverObj));
    gripScrew1Obj->way().also(kLoose, 0).when(in(stockObj));
    gripScrew2Obj->way().also(kLoose, 0).when(in(stockObj));
    gripScrewRObj->way().also(kLoose, 0).when(in(gripObj));
    gripScrewLObj->way().also(kLoose, 0).when(in(gripObj));
    stockObj->way().also(kLoose, LatchedPart::unlatched).when(in(gripObj));
    pinFObj->way().also(kLoose, 0).when(in(retracterObj) && (off(plateRObj) || off(slideObj)));
    retracterObj->way().also(kLoose, 0).when(in(strikerObj));
    strikerObj->way().also(kLoose, 0).when(in(slideObj) && off(gripObj));
    slideObj->way().also(LiftedSlide::inside, LiftedSlide::lifting).when(off(strikerObj) && off(leverObj));
}

void win1873GameCtrl::describeTouch() {
    const Condition arePlatesOff = off(plateRObj) && off(plateLObj);
    const Condition areLinksOff = off(linkRObj) && off(linkLObj);
    const Condition isFireback = slideObj->drivenBack();
    const auto barInPlace = [this](DetailDetachable* part, const Condition& when) {
        bar(part, !off(part) && when);
    };
    barInPlace(plateRObj, !off(plateScrewObj));
    barInPlace(plateLObj, !off(plateScrewObj));
    barInPlace(linkRObj, !off(plateRObj));
    barInPlace(linkLObj, !off(plateLObj));
    barInPlace(leverScrewObj, !arePlatesOff);
    barInPlace(pinBObj, !arePlatesOff || !areLinksOff || !isFiringGame);
    barInPlace(pinCObj, !arePlatesOff || !areLinksOff);
    barInPlace(pinFObj, !arePlatesOff || !areLinksOff || isFireback);
    barInPlace(slideObj, !areLinksOff || isFireback);
    barInPlace(retracterObj, !areLinksOff || !off(pinFObj) || isFireback);
    barInPlace(strikerObj, !off(gripObj) || !off(retracterObj));
    barInPlace(carrierLeverObj, !off(leverObj));
    barInPlace(carrierObj, !off(carrierLeverObj) || !is(BulletLifterObj, ShellLifter::empty) ||
                               !is(BulletsMagObj, TubeMagazine::empty));
    barInPlace(stockObj, !off(gripScrew1Obj) || !off(gripScrew2Obj));
    barInPlace(gripObj, !off(stockObj) || !off(gripScrewRObj) || !off(gripScrewLObj) || !off(leverScrewObj) ||
                            !off(carrierLeverObj));
    bar(triggerObj, held(leverObj) || !in(gripObj));
    bar(leverLockObj, !in(gripObj));
    bar(hammerObj, !in(gripObj) || off(leverObj));
    bar(BulletInserterObj, is(BulletInserterObj, TubePort::idle));
}
