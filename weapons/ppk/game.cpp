#include "weapons/ppk/game.h"

COMPONENT(PPKGameCtrl);

void PPKGameCtrl::describe() {
    FixedBarrelPistol::describe();
    // Until the trigger is nearly pulled a stop keeps the hammer off the firing pin.
    const Question isPulled = [this] { return triggerObj->triggeredPercent > 0.7f; };
    hammerObj->strikesWhen = hammerObj->strikesWhen && isPulled;
    // A slide that is held open stands over the guard's nose, and one that is lifted goes down only with the
    // guard out of its way.
    triggerGuardObj->mayOpen = Condition(
        [this] { return !slideObj->isHeldOpen || slideObj->isOnFirePosition(); }, "the slide is held open");
    slideObj->way()
        .also(TippingSlide::slidingOff, TippingSlide::tipping)
        .when(is(triggerGuardObj, TriggerGuard::opened));

    stripped.push_back(in(triggerGuardObj));
    detachingSteps.also("magazine out").wants({isUnfired, any(triggerGuardObj)});
    detachingSteps.also("slide off").by({off(slideObj), off(recoilObj), in(triggerGuardObj)});
    detachingSteps.leaveOut("spring off");
    attachingSteps.leaveOut("spring on");
    attachingSteps.also("slide on")
        .by({in(slideObj), in(recoilObj)})
        .wants({isUnfired, isChamberEmpty, any(triggerGuardObj)});
    attachingSteps.before("magazine in", "guard closed")
        .by({in(triggerGuardObj), in(slideObj), in(recoilObj)});
}
