#include "weapons/uzi/game.h"

COMPONENT(uziGameCtrl);

void uziGameCtrl::describe() {
    describeSteps();
    describeTouch();

    const Condition isChamberEmpty = is(BulletEmmiterObj, BulletEmmiter::emmited);
    slideObj->canLeave = off(coverObj) && isChamberEmpty;
    // A hand that holds the bolt itself leads it forward off the sear.
    slideObj->isFree = !in(lowerObj) || held(slideObj);
    slideObj->sprungWhen = in(recoilObj);
    slideObj->firesWhen = in(barrelObj) && in(barrelScrewObj);
    BulletEmmiterObj->feedsWhen = in(lowerObj);
    recoilObj->liesUnder(slideObj);
    lowerPinObj->goesOn().when(in(lowerObj) && !held(lowerObj));
    magObj->goesOn().when(in(lowerObj));
}

void uziGameCtrl::describeSteps() {
    const Condition isBoltIn = is(slideObj, {uziSlide::inside, uziSlide::onSear});
    const Condition isUnfired = is(BulletFiredObj, BulletFired::unfired);
    const Condition isChamberEmpty = is(BulletEmmiterObj, BulletEmmiter::emmited);
    comesApart({magObj, coverObj, recoilObj, barrelObj, barrelScrewObj, lowerPinObj, lowerObj});
    assembled.push_back(isBoltIn);
    stripped.push_back(off(slideObj));

    detachingSteps.step("magazine out").clip("uzi_dis1").by(off(magObj)).wants({isUnfired});
    detachingSteps.step("bolt cocked")
        .clip("uzi_dis2")
        .by(is(slideObj, uziSlide::onSear))
        .wants({isChamberEmpty});
    detachingSteps.step("bolt and spring out")
        .clip("uzi_dis3")
        .by(off(recoilObj))
        .wants({off(coverObj), off(slideObj)});
    detachingSteps.step("barrel out")
        .clip("uzi_dis4")
        .by({off(barrelObj), off(barrelScrewObj)})
        .wants({any(BulletFiredObj)});
    detachingSteps.step("grip off").clip("uzi_dis5").by(off(lowerObj)).wants({off(lowerPinObj)});

    attachingSteps.step("grip pinned")
        .clip("uzi_ass1")
        .by(in(lowerPinObj))
        .wants({in(lowerObj), isChamberEmpty});
    attachingSteps.step("barrel screwed in").clip("uzi_ass2").by({in(barrelScrewObj), in(barrelObj)});
    attachingSteps.step("cover closed")
        .clip("uzi_ass3")
        .by(in(coverObj))
        .wants({in(recoilObj), isBoltIn, isUnfired});
    attachingSteps.step("magazine in").clip("uzi_ass4").by(in(magObj));
}

void uziGameCtrl::describeTouch() {
    const Condition isFireback([this] { return slideObj->isFireback; });
    bar(barrelObj, in(barrelObj) && in(barrelScrewObj));
    bar(lowerObj, in(lowerObj) && !held(lowerObj) && (in(lowerPinObj) || !off(magObj)));
    bar(slideObj, !off(slideObj) && (!off(coverObj) || held(triggerObj) || isFireback));
    bar(chargeLeverObj, !in(coverObj) || held(triggerObj) || isFireback);
    bar(selectorObj, !in(lowerObj) || held(triggerObj));
    bar(triggerObj, !in(lowerObj) || held(slideObj) || held(chargeLeverObj) || held(selectorObj));
}
