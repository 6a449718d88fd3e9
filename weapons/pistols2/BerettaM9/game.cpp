/*
 * Adds the Beretta's take-down lever, safety and fire control to what HammerPistol::describe()
 * sets up, which therefore runs first.
 */
#include "weapons/pistols2/BerettaM9/game.h"

COMPONENT(BerettaM9_GameCtrl);

void BerettaM9_GameCtrl::describe() {
    HammerPistol::describe(recoilObj, barrelObj);
    describeFireControl();

    assembled.push_back(in(slideLockObj));
    slideLockObj->keeps(*slideObj, slideObj->drawnHomeWhen);
    detachingSteps.also("slide off").wants({any(slideLockObj)});
    detachingSteps.numberClips("berettaM9_dis");
    attachingSteps.also("slide on").by({in(slideObj), in(slideLockObj)});
    attachingSteps.numberClips("berettaM9_ass");

    // The safety cannot be moved while the slide is off or driven back by a shot.
    bar(
        safetyObj, !in(slideObj) || [this] { return slideObj->isFireback; });
    bar(
        hammerObj, in(slideObj) && [this] { return slideObj->getOpenPercent() > 0.3f; });
}

void BerettaM9_GameCtrl::describeFireControl() {
    const Condition isReady = is(safetyObj, DecockingSafety::off);
    // Until the trigger is nearly pulled a block keeps the firing pin back.
    const auto isPinFree = [this] { return triggerObj->triggeredPercent > 0.7f; };
    hammerObj->catchesWhen = [this] { return !safetyObj->isLiftingSear(); };
    // Both must hold: with the safety off, a trigger at 0.8 lets the hammer strike and one at 0.6
    // does not.
    hammerObj->strikesWhen = isReady && Condition(isPinFree);
    triggerObj->connectedWhen = isReady;
}
