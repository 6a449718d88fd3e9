#include "weapons/tt/game.h"

COMPONENT(ttGameCtrl);

void ttGameCtrl::describe() {
    describeSteps();
    describeTakeDown();

    // Half cock is the only safety.
    slideObj->way()
        .also(RailSlide::inside)
        .rearStop(slideObj->safetyStop, is(hammerObj, DoubleActionHammer::onHalfCock));
    bar(hammerObj, !in(housingObj));
    triggerObj->connectedWhen = in(housingObj);  // which holds the sear
}

void ttGameCtrl::describeSteps() {
    comesApart({magObj, slideObj, slideStopObj, barrelObj, bushingObj, recoilObj, housingObj});
    assembled.push_back(in(slideStopClip));

    detachingSteps.step("magazine out").clip("TT_dis_mag").by(off(magObj)).wants({isUnfired});
    detachingSteps.step("chamber cleared").clip("TT_dis_check").by(isChamberEmpty);
    detachingSteps.step("slide stop out")
        .clip("TT_dis_stoper")
        .by(off(slideStopObj))
        .wants({any(BulletFiredObj), any(slideStopClip), any(bushingObj), !off(slideObj)});
    detachingSteps.step("slide off").clip("TT_dis_slide").by(off(slideObj));
    detachingSteps.step("spring out").clip("TT_dis_recoil").by(off(recoilObj));
    detachingSteps.step("bushing off").clip("TT_dis_bushing").by(off(bushingObj));
    detachingSteps.step("barrel out").clip("TT_dis_barrel").by(off(barrelObj));
    detachingSteps.step("housing out").clip("TT_dis_housing").by(off(housingObj));

    attachingSteps.step("housing in").clip("TT_ass_housing").by(in(housingObj)).wants({isChamberEmpty});
    attachingSteps.step("barrel in").clip("TT_ass_barrel").by(in(barrelObj));
    attachingSteps.step("bushing on").clip("TT_ass_bushing").by(in(bushingObj));
    attachingSteps.step("spring in").clip("TT_ass_recoil").by(in(recoilObj));
    attachingSteps.step("slide on").clip("TT_ass_slide").by(!off(slideObj));
    attachingSteps.step("slide stop in").clip("TT_ass_stoper").by({in(slideStopObj), in(slideStopClip)});
    attachingSteps.step("magazine in").clip("TT_ass_mag").by(in(magObj));
}

void ttGameCtrl::describeTakeDown() {
    slideObj->sprungWhen = in(recoilObj) && in(bushingObj);
    slideObj->goesOn().when(in(barrelObj)).when(in(housingObj));
    bar(slideObj, slideObj->drivenBack());
    slideStopObj->keeps(*slideObj, {});
    slideStopObj->way()
        .also(SlideStop::seated, SlideStop::comingOut)
        .when(is(slideStopClip, LockLever::open));
    bar(slideObj, is(slideStopObj, SlideStop::comingOut));

    housingObj->liesUnder(slideObj);
    barrelObj->liesUnder(recoilObj);
    barrelObj->liesUnder(bushingObj);
    recoilObj->goesOn().when(in(barrelObj));
    // It has to be locked before the spring is in.
    bushingObj->goesOn().when(!off(barrelObj));
    bushingObj->way().also(TurnedPart::onRail, TurnedPart::locked).when(off(recoilObj));
    // Turned free before that is out, it couldn't go back: a tutorial would have no way on.
    bar(bushingObj, isGuided && in(bushingObj) && !off(recoilObj));
    const Condition isUnlocked([this] { return slideObj->getOpenPercent() > barrelObj->lockedTravel; },
                               "the slide is drawn back");
    bar(bushingObj, !off(bushingObj) && !off(slideObj) && isUnlocked);
}
