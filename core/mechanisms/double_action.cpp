#include "core/mechanisms/double_action.h"

#include <algorithm>

#include "engine/scene/scene.h"

COMPONENT(DoubleActionHammer);
COMPONENT(DoubleActionTrigger);
COMPONENT(DecockingSafety);

// ---- Hammer ----

void DoubleActionHammer::afterOnStart() {
    const auto isDrawn = [this] {
        return catchesWhen() && trigger->isConnected() && !trigger->isReleasing();
    };
    const auto isOnHalfCock = [this] {
        return hasHalfCock() && catchesWhen() && !trigger->isFreeingHalfCock();
    };
    const auto isOnSear = [this] { return catchesWhen() && !trigger->isReleasing(); };
    notches = {{&drawnAngle, isDrawn, nullptr},
               {&PreCockedAngle, isOnHalfCock, soundPreCock},
               {&CockedAngle, isOnSear, soundCock}};
}

void DoubleActionHammer::afterOnUpdate() {
    drawnAngle = glm::mix(fromAngle, DoubleActionEndAngle, trigger->getDrawPercent());
    NotchedHammer::afterOnUpdate();
    if (searObj)
        searObj->SpringRotate(360 * kFrameTime,
                              CockedState >= onHalfCock ? searObj->fromAngle : searObj->toAngle);
    if (springObj) springObj->setFromToAnglePercentRotation(getFromToAnglePercentRotation(1));
}

Vec3 DoubleActionHammer::limitAngle() const {
    return SafetyAngle != kNowhere && lockedWhen() ? SafetyAngle : toAngle;
}

// ---- Trigger ----

float DoubleActionTrigger::getDrawPercent() const {
    constexpr float kRelease = 0.9f;
    return std::min(triggeredPercent / kRelease, 1.0f);
}

Vec3 DoubleActionTrigger::restAngle() const {
    return hammer->CockedState == DoubleActionHammer::onSear ? onCockedAngle : toAngle;
}

Vec3 DoubleActionTrigger::limitAngle() const {
    return safetyAngle != kNowhere && lockedWhen() ? safetyAngle : fromAngle;
}

void DoubleActionTrigger::afterOnUpdate() {
    Trigger::afterOnUpdate();
    const bool isPulled = getDrawPercent() == 1;
    if (!hammer->slide->isOnFirePosition()) {
        isDisconnected |= isPulled;
    } else if (isDisconnected && !isPulled) {
        isDisconnected = false;
        soundCtrl->PlaySound(soundConnect);
    }
    constexpr float kAtRest = 0.02f;
    if (isSpent && triggeredPercent < kAtRest) soundCtrl->PlaySound(soundOnDoubleAction);
    isSpent = isPulled || (isSpent && triggeredPercent >= kAtRest);
    if (rodObj) rodObj->LookToPointRotate(rodLookTo->position());
}

// ---- Safety ----

void DecockingSafety::describe(Legs& legs) {
    const Rest isOff{off, "off", &offAngle};
    const Rest isOn{on, "on", &onAngle};
    if (offAngle[axis] < onAngle[axis]) {
        restAt(legs, {isOff, isOn});
    } else {
        restAt(legs, {isOn, isOff});
    }
}

bool DecockingSafety::isLiftingSear() const {
    constexpr float kAtRest = 2;  // degrees
    return state == on && std::abs(object->localEuler()[axis] - onAngle[axis]) < kAtRest;
}
