#include "core/mechanisms/fire_control/fire_group.h"

#include <algorithm>

#include "engine/scene/scene.h"

COMPONENT(HookedTrigger);
COMPONENT(SearedHammer);
COMPONENT(Disconnector);
COMPONENT(AutomaticSear);
COMPONENT(RateReducer);

// ---- Trigger ----

Vec3 HookedTrigger::restAngle() const {
    return hammer->CockedState == SearedHammer::free ? onDecockAngle : toAngle;
}

Vec3 HookedTrigger::limitAngle() const {
    return isStopped() ? safetyAngle : fromAngle;
}

// ---- Hammer ----

void SearedHammer::describe(Legs& legs) {
    const Question isOnHook = [this] { return !trigger->isHammerReleased(); };
    notches = {
        {"cocked", &onTriggerAngle, isOnHook, soundOnTrigger},
        {"onDisconnector", &onDisconnectorAngle,
         [this] { return (disconnector && disconnector->isHolding()) || (burst && burst->isHolding()); },
         soundOnDisconnector},
        {"safeCock", &safeCockAngle, isOnHook, soundOnTrigger},
        {"onAutoSear", &onAutoSearAngle, [this] { return autoSear && autoSear->isHolding(); },
         soundOnAutoSear}};
    NotchedHammer::describe(legs);
}

void SearedHammer::check(const Complaint& report) {
    NotchedHammer::check(report);
    if (autoSear && onAutoSearAngle == kNoAngle) report("its automatic sear wants an 'onAutoSearAngle'");
}

void SearedHammer::afterOnUpdate() {
    if (isExposed()) return beginOnNotch(onTrigger);
    const int before = CockedState;
    NotchedHammer::afterOnUpdate();
    // A pull of the trigger may be a step of its own; what the sears do between the shots is none.
    if (before == onTrigger && CockedState == free) reached(before);
}

float SearedHammer::fallSpeedNow() const {
    return rateReducer && rateReducer->isSlowing() ? fallSpeed * rateReducer->slowness : fallSpeed;
}

// ---- Sears ----

void Disconnector::afterOnUpdate() {
    const int mode = selector ? selector->fireMode() : FireMode::single;
    const bool isOff = mode == FireMode::automatic || mode == FireMode::burst;
    const float pulled = isOff ? 0 : trigger->triggeredPercent;
    setFromToAnglePercentRotation(1, std::min(pulled, hammer->getRoomFor(SearedHammer::onDisconnector)));
}

bool Disconnector::isHolding() const {
    constexpr float kAtRest = 0.15f;
    return getFromToAnglePercentRotation(1) > kAtRest;
}

void AutomaticSear::afterOnUpdate() {
    constexpr float kIsLifted = 0.1f;  // by a slide that is open so far
    const float open = isOn() ? clamp01(carrier->getOpenPercent() / kIsLifted) : 0;
    setFromToAnglePercentRotation(1, std::min(open, hammer->getRoomFor(hammer->lastNotch())));
}

// ---- Rate reducer ----

float RateReducer::getPushed() const {
    const float from = SlowerStartAngle.y;
    return clamp01((hammer->object->localEuler().y - from) / (SlowerEndAngle.y - from));
}

bool RateReducer::isSlowing() const {
    return isCocked && getPushed() > 0;
}

void RateReducer::afterOnUpdate() {
    constexpr float kSnapsBehind = 0.5f;
    const float pushed = getPushed();
    isCocked = isCocked ? pushed > 0 : pushed > kSnapsBehind;
    setFromToAnglePercentRotation(isCocked ? 0.9f * (1 - pushed) : 2 * pushed);
    if (isCocked) {
        HeadObj->setFromToAnglePercentRotation(1 - pushed);
    } else {
        HeadObj->SpringRotate(90 * kFrameTime, HeadObj->fromAngle);
    }
}
