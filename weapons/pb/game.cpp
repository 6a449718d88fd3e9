/*
 * Ties the pistol's parts together by conditions over their phases. describe() builds the
 * conditions and hands them to the parts, the step lists and the touch bars, while the lambdas
 * inside them read the state when they are asked. Two kinds of rule work side by side: goesOn()
 * and way() limit how a part moves, and bar() keeps a finger from taking it. A part often needs
 * both, since one governs putting it on and the other taking it off.
 */
#include "weapons/pb/game.h"

COMPONENT(PBGameCtrl);

void PBGameCtrl::describe() {
    describeSteps();
    describeTouch();
    const Condition isSafe = is(safetyObj, DecockingSafety::on);
    // On safe the hammer neither catches nor strikes, so it can go down without a shot.
    hammerObj->catchesWhen = hammerObj->strikesWhen = !isSafe;
    triggerObj->safeWhen = isSafe;
    silencerCoverObj->goesOn().when(off(silencerObj));
    gripObj->goesOn().when(!is(slidePusherObj, pbSlidePusher::halfOut));
    recoilObj->liesUnder(gripObj);
    recoilObj->way().also(RailPart::inside).spring(Spring::toStart(1).when(!off(gripObj)));
    describeSlide();
    describeSleeves();
}

void PBGameCtrl::describeSlide() {
    const Condition isBare([this] { return isBarrelBare(); }, "nothing may be on the barrel");
    const Condition isLeverHalfOut = is(slidePusherObj, pbSlidePusher::halfOut);
    // The spring reaches the slide through the grip and the lever, so the slide is sprung only
    // with all three parts in.
    slideObj->sprungWhen = in(gripObj) && in(slidePusherObj) && in(recoilObj);
    slideObj->canTip = is(triggerGuardObj, TriggerGuard::opened) && off(slidePusherObj) && isBare;
    slideObj->goesOn().when(isBare);
    // Inside, two things act on the slide: with the safety on it has its rear stop at safetyStop,
    // and a half drawn lever brings it to slideMark step by step, except while it is driven back.
    slideObj->way()
        .also(TippingSlide::inside)
        .rearStop(slideObj->safetyStop, is(safetyObj, DecockingSafety::on))
        .driven([this] { return slideObj->way().nextTowards(slidePusherObj->slideMark, 1); },
                isLeverHalfOut && !slideObj->drivenBack());
    // The gas tube stands in the guard's way until it is turned home.
    triggerGuardObj->way()
        .also(TriggerGuard::opened, TriggerGuard::closed)
        .when(!is(gasTubeObj, TurnedPart::onRail));
}

// None of them passes another one on the barrel.
void PBGameCtrl::describeSleeves() {
    const auto passes = [this](RailPart* sleeve, const Condition& isWayFree) {
        // A sleeve that is off is not barred here, so it can always be picked up; whether it fits
        // is left to goesOn() below.
        bar(sleeve, !off(sleeve) && !(off(gasTubeObj) && isWayFree));
        sleeve->goesOn().when(isWayFree && !is(slideObj, {TippingSlide::tipping, TippingSlide::slidingOff}));
    };
    // The order along the barrel is front ring, mesh, back ring. Each waits for those ahead of it
    // to be off, so they come off in this order and go on in the reverse one.
    passes(gasTubeLockFObj, {});
    passes(gasTubeFilterObj, off(gasTubeLockFObj));
    passes(gasTubeLockBObj, off(gasTubeLockFObj) && off(gasTubeFilterObj));
}

void PBGameCtrl::describeSteps() {
    comesApart({silencerObj, silencerCoverObj, gasTubeObj, gasTubeLockFObj, gasTubeFilterObj, gasTubeLockBObj,
                magObj, gripObj, recoilObj, slideObj, slidePusherObj});
    // The guard only swings and is not among the parts that come apart, so it has to be shut in
    // both end states.
    assembled.push_back(in(triggerGuardObj));
    stripped.push_back(in(triggerGuardObj));

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({isUnfired, is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(isChamberEmpty);
    detachingSteps.step("silencer off").by(off(silencerObj)).wants({any(triggerGuardObj)});
    detachingSteps.step("grip and lever off")
        .by({off(gripObj), off(slidePusherObj)})
        .wants({in(triggerGuardObj), any(recoilObj), any(silencerCoverObj)});
    // The sleeves need the guard open and the tube off, while the slide is still on. The next step
    // then asks for the guard to be shut again.
    detachingSteps.step("gas tube off")
        .by({off(gasTubeLockFObj), off(gasTubeFilterObj), off(gasTubeLockBObj)})
        .wants({is(triggerGuardObj, TriggerGuard::opened), off(gasTubeObj), !off(slideObj)});
    detachingSteps.step("slide off").by({off(slideObj), in(triggerGuardObj)});
    detachingSteps.step("spring and cover off").by({off(recoilObj), off(silencerCoverObj)});

    attachingSteps.step("spring and cover on")
        .by({in(recoilObj), in(silencerCoverObj)})
        .wants({isChamberEmpty, any(triggerGuardObj)});
    attachingSteps.step("slide on").by(in(slideObj));
    attachingSteps.step("gas tube on")
        .by({in(triggerGuardObj), in(slideObj), in(gasTubeObj), in(gasTubeLockFObj), in(gasTubeFilterObj),
             in(gasTubeLockBObj)});
    attachingSteps.step("lever and grip on").by(in(gripObj)).wants({in(slidePusherObj)});
    attachingSteps.step("silencer on").by(in(silencerObj));
    attachingSteps.step("magazine in").by(in(magObj));
}

void PBGameCtrl::describeTouch() {
    // The tube is held by a silencer that is still on, and by a closed guard while it is fully in.
    bar(gasTubeObj, (!off(gasTubeObj) && !off(silencerObj)) || (in(gasTubeObj) && in(triggerGuardObj)));
    bar(silencerObj, !off(silencerObj) && Condition([this] { return silencerObj->isFlying(); }, "it flies"));
    bar(silencerCoverObj, in(silencerCoverObj));
    // Released, the tube is what a hand gets, though the baffles are seen through it.
    bar(silencerObj, off(silencerObj) && !in(silencerCoverObj) && !off(silencerCoverObj));
    bar(silencerCoverBtnObj, !in(silencerCoverObj) || !off(silencerObj));
    bar(gripObj, in(gripObj));
    bar(gripLockObj, !in(gripObj));
    bar(slidePusherObj, !off(slidePusherObj) && !off(gripObj));
    // The slide and the safety shut each other out: neither can be taken while a finger holds the
    // other.
    bar(slideObj, held(slidePusherObj) || is(slidePusherObj, pbSlidePusher::halfOut) || held(safetyObj) ||
                      slideObj->drivenBack());
    bar(safetyObj, held(slideObj) || Condition([this] { return !slideObj->isOnFirePosition(); },
                                               "the slide is drawn back"));
    bar(hammerObj, {[this] { return slideObj->getOpenPercent() > 0.2f; }, "the bolt is drawn back"});
    bar(triggerGuardObj, slideObj->drivenBack());
}

// This is not the opposite of isBarrelDressed(): with only the front ring off, both are false.
bool PBGameCtrl::isBarrelBare() const {
    return gasTubeLockFObj->isOff() && gasTubeFilterObj->isOff() && gasTubeLockBObj->isOff();
}

bool PBGameCtrl::isBarrelDressed() const {
    return in(gasTubeLockFObj)() && in(gasTubeFilterObj)() && in(gasTubeLockBObj)();
}
