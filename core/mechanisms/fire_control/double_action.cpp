#include "core/mechanisms/fire_control/double_action.h"

#include <algorithm>

#include "engine/scene/scene.h"

COMPONENT(DoubleActionHammer);
COMPONENT(DoubleActionTrigger);
COMPONENT(DecockingSafety);

// ---- Hammer ----

void DoubleActionHammer::afterOnStart() {
    const auto isOnHalfCock = [this] {
        return hasHalfCock() && catchesWhen() && !trigger->isFreeingHalfCock();
    };
    const auto isOnSear = [this] { return catchesWhen() && !trigger->isReleasing(); };
    notches = {{&PreCockedAngle, isOnHalfCock, soundPreCock}, {&CockedAngle, isOnSear, soundCock}};
}

float DoubleActionHammer::ledBack() {
    constexpr float kTouching = 0.5f;  // degrees
    if (DoubleActionEndAngle == kNowhere) return 0;
    const float drawn = glm::mix(fromAngle.y, DoubleActionEndAngle.y, trigger->getDrawPercent());
    const bool isHooked = catchesWhen() && trigger->isConnected() && !trigger->isReleasing();
    isOnTrigger = isHooked && (isOnTrigger || drawn < object->localEuler().y + kTouching);
    return isOnTrigger ? drawn : 0;
}

void DoubleActionHammer::afterOnUpdate() {
    NotchedHammer::afterOnUpdate();
    if (searObj)
        searObj->SpringRotate(360 * kFrameTime,
                              CockedState >= onHalfCock ? searObj->fromAngle : searObj->toAngle);
    if (springObj) springObj->setFromToAnglePercentRotation(getFromToAnglePercentRotation(1));
}

Vec3 DoubleActionHammer::limitAngle() const {
    if (SafetyAngle == kNowhere || !lockedWhen()) return toAngle;
    return CockedState == onSear ? CockedAngle : SafetyAngle;
}

// ---- Trigger ----

Vec3 DoubleActionTrigger::restAngle() const {
    return hammer->CockedState == DoubleActionHammer::onSear ? onCockedAngle : toAngle;
}

Vec3 DoubleActionTrigger::limitAngle() const {
    const bool isOnHalfCock = hammer->CockedState == DoubleActionHammer::onHalfCock;
    if (halfCockAngle != kNowhere && isOnHalfCock) return halfCockAngle;
    if (safetyAngle == kNowhere || !lockedWhen()) return fromAngle;
    constexpr float kPlay = 1;  // degrees, of a trigger that a cocked hammer lets rest further back
    return glm::min(safetyAngle, restAngle() - Vec3(0, kPlay, 0));
}

void DoubleActionTrigger::afterOnAllAttach() {
    Trigger::afterOnAllAttach();
    drawPercent = 0;
    isDisconnected = isSpent = false;
}

void DoubleActionTrigger::afterOnUpdate() {
    constexpr float kRelease = 0.9f;
    constexpr float kAlmost = 0.99f;
    Trigger::afterOnUpdate();
    // However fast it is pulled, it draws the hammer back before it lets it go.
    const float pull = std::min(triggeredPercent / kRelease, 1.0f);
    drawPercent = drawPercent < kAlmost ? std::min(pull, kAlmost) : pull;
    const bool isPulled = drawPercent == 1;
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
