#include "weapons/uzi/game.h"

COMPONENT(uziGameCtrl);

void uziGameCtrl::describe() {
    describeSteps();
    describeTouch();

    slideObj->canLeave = off(coverObj) && isChamberEmpty;
    // A hand that holds the bolt itself leads it forward off the sear.
    slideObj->isFree = !in(lowerObj) || held(slideObj);
    slideObj->sprungWhen = in(recoilObj);
    slideObj->firesWhen = in(barrelObj) && in(barrelScrewObj);
    BulletEmmiterObj->feedsWhen = in(lowerObj);
    recoilObj->liesUnder(slideObj);
    recoilObj->liesUnder(coverObj);
    lowerPinObj->goesOn().when(in(lowerObj) && !held(lowerObj));
    magObj->goesOn().when(in(lowerObj));
}

void uziGameCtrl::describeSteps() {
    const Condition isBoltIn = is(slideObj, {uziSlide::inside, uziSlide::onSear});
    comesApart({magObj, coverObj, recoilObj, barrelObj, barrelScrewObj, lowerPinObj, lowerObj});
    assembled.push_back(isBoltIn);
    stripped.push_back(off(slideObj));

    detachingSteps.step("magazine out").by(off(magObj)).wants({isUnfired});
    detachingSteps.step("bolt cocked")
        .by({is(slideObj, uziSlide::onSear), in(lowerObj)})
        .wants({isChamberEmpty});
    detachingSteps.step("bolt and spring out").by(off(recoilObj)).wants({off(coverObj), off(slideObj)});
    detachingSteps.step("barrel out").by({off(barrelObj), off(barrelScrewObj)}).wants({any(BulletFiredObj)});
    detachingSteps.step("grip off").by(off(lowerObj)).wants({off(lowerPinObj)});

    attachingSteps.step("grip pinned").by(in(lowerPinObj)).wants({in(lowerObj), isChamberEmpty});
    attachingSteps.step("barrel screwed in").by({in(barrelScrewObj), in(barrelObj)});
    attachingSteps.step("cover closed").by(in(coverObj)).wants({in(recoilObj), isBoltIn, isUnfired});
    attachingSteps.step("magazine in").by(in(magObj));
}

void uziGameCtrl::describeTouch() {
    const Condition isFireback = slideObj->drivenBack();
    bar(barrelObj, in(barrelObj) && in(barrelScrewObj));
    bar(lowerObj, in(lowerObj) && !held(lowerObj) && (in(lowerPinObj) || !off(magObj)));
    bar(slideObj, !off(slideObj) && (!off(coverObj) || held(triggerObj) || isFireback));
    bar(chargeLeverObj, !in(coverObj) || held(triggerObj) || isFireback);
    bar(selectorObj, !in(lowerObj) || held(triggerObj));
    bar(triggerObj, !in(lowerObj) || held(slideObj) || held(chargeLeverObj) || held(selectorObj));
}
