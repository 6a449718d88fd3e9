#include "weapons/common/fixed_barrel_pistol.h"

void FixedBarrelPistol::describe() {
    describeSteps();

    const Condition isSafe = is(safetyObj, FireSelector::safe);
    hammerObj->catchesWhen = hammerObj->strikesWhen = !isSafe;
    hammerObj->lockedWhen = triggerObj->lockedWhen = isSafe;
    slideObj->sprungWhen = slideObj->pushedOffWhen = in(recoilObj);
    slideObj->canTip = is(triggerGuardObj, TriggerGuard::opened);
    recoilObj->liesUnder(slideObj);

    const Condition isFiring = [this] { return slideObj->isFireback; };
    bar(slideObj, isFiring);
    bar(triggerGuardObj, isFiring);
    bar(hammerObj, is(slideObj, TippingSlide::tipping));
    bar(safetyObj, [this] { return !slideObj->isOnFirePosition(); });
}

void FixedBarrelPistol::describeSteps() {
    comesApart({magObj, slideObj, recoilObj});
    assembled.push_back(in(triggerGuardObj));

    detachingSteps.step("magazine out")
        .by(off(magObj))
        .wants({is(BulletFiredObj, BulletFired::unfired), is(BulletEmmiterObj, BulletEmmiter::zatvor)});
    detachingSteps.step("chamber cleared").by(is(BulletEmmiterObj, BulletEmmiter::emmited));
    detachingSteps.step("slide off").by(off(slideObj));
    detachingSteps.step("spring off").by(off(recoilObj));

    attachingSteps.step("spring on").by(in(recoilObj)).wants({is(BulletEmmiterObj, BulletEmmiter::emmited)});
    attachingSteps.step("slide on").by(in(slideObj));
    attachingSteps.step("magazine in").by(in(magObj));
}
