#include "core/mechanisms/fire_control/double_action.h"

#include <algorithm>

#include "engine/scene/scene.h"

COMPONENT(DoubleActionHammer);
COMPONENT(DoubleActionTrigger);
COMPONENT(DecockingSafety);

namespace {

constexpr float kRelease = 0.9f;  // so far pulled, the trigger lets the hammer go

}  // namespace

// ---- Hammer ----

void DoubleActionHammer::describe(Legs& legs) {
    const auto isOnHalfCock = [this] {
        return hasHalfCock() && catchesWhen() && !trigger->isFreeingHalfCock();
    };
    const auto isOnSear = [this] { return catchesWhen() && !trigger->isReleasing(); };
    notches = {{"halfCock", &PreCockedAngle, isOnHalfCock, soundPreCock},
               {"cocked", &CockedAngle, isOnSear, soundCock}};
    NotchedHammer::describe(legs);
}

void DoubleActionHammer::afterOnAllDetach() {
    afterOnAllAttach();
    if (isCockedWhenStripped) beginOnNotch(onSear);
}

bool DoubleActionHammer::isOnNotch() const {
    constexpr float kPlay = 4;  // degrees
    // Drawn further back it counts as held by the half-cock notch, which would catch it.
    return CockedState == onSear ||
           (CockedState == onHalfCock && object->localEuler().y < PreCockedAngle.y + kPlay);
}

float DoubleActionHammer::getCockedPercent() const {
    return clamp01((object->localEuler().y - restAngle().y) / (CockedAngle.y - restAngle().y));
}

float DoubleActionHammer::ledBack() {
    constexpr float kTouching = 0.5f;  // degrees
    if (DoubleActionEndAngle == kNoAngle) return 0;
    const float drawn = glm::mix(fromAngle.y, DoubleActionEndAngle.y, trigger->getDrawPercent());
    const bool isHooked = catchesWhen() && trigger->isConnected() && !trigger->isReleasing();
    isOnTrigger = isHooked && (isOnTrigger || drawn < object->localEuler().y + kTouching);
    return isOnTrigger ? drawn : 0;
}

void DoubleActionHammer::afterOnUpdate() {
    const bool wasOnHalfCock = CockedState == onHalfCock;
    NotchedHammer::afterOnUpdate();
    // One that its trigger also draws lies on that then, and doesn't fall.
    const bool isDropped = wasOnHalfCock && CockedState == free && !touchedDown;
    if (isDropped && DoubleActionEndAngle == kNoAngle) soundCtrl->PlaySound(soundMisFire);
    if (searObj) searObj->SpringRotate(360 * kFrameTime, isOnNotch() ? searObj->fromAngle : searObj->toAngle);
    if (leafSpring) leafSpring->setFromToAnglePercentRotation(getFromToAnglePercentRotation(1));
}

Vec3 DoubleActionHammer::limitAngle() const {
    if (SafetyAngle == kNoAngle || !trigger->isStopped()) return toAngle;
    return CockedState == onSear ? CockedAngle : SafetyAngle;
}

// ---- Trigger ----

Vec3 DoubleActionTrigger::restAngle() const {
    if (onCockedAngle == kNoAngle) return toAngle;
    if (goesWithHammer) return glm::mix(toAngle, onCockedAngle, hammer->getCockedPercent());
    return hammer->CockedState == DoubleActionHammer::onSear ? onCockedAngle : toAngle;
}

float DoubleActionTrigger::limitPull() const {
    return std::min(isOnHalfCock() ? halfCockPull : 1, isStopped() ? safetyPull : 1);
}

Vec3 DoubleActionTrigger::limitAngle() const {
    if (halfCockAngle != kNoAngle && isOnHalfCock()) return halfCockAngle;
    if (safetyAngle == kNoAngle || !isStopped()) return fromAngle;
    constexpr float kPlay = 1;  // degrees, of a trigger that a cocked hammer lets rest further back
    return glm::min(safetyAngle, restAngle() - Vec3(0, kPlay, 0));
}

bool DoubleActionTrigger::hasToLetGo() const {
    const bool drawsHammer = hammer->DoubleActionEndAngle != kNoAngle && connectedWhen();
    return drawsHammer || Trigger::hasToLetGo();
}

void DoubleActionTrigger::afterOnAllAttach() {
    Trigger::afterOnAllAttach();
    drawPercent = 0;
    isDisconnected = isSpent = false;
}

void DoubleActionTrigger::afterOnUpdate() {
    constexpr float kAlmost = 0.99f;
    Trigger::afterOnUpdate();
    // However fast it is pulled, it draws the hammer back before it lets it go.
    const float pull = std::min(triggeredPercent / kRelease, 1.0f);
    drawPercent = drawPercent < kAlmost ? std::min(pull, kAlmost) : pull;
    const bool isPulled = drawPercent == 1;
    // A slide that is off the frame holds nothing.
    if (hammer->slide && hammer->slide->isWorking() && !hammer->slide->isOnFirePosition()) {
        isDisconnected |= isPulled;
    } else if (isDisconnected && (!isPulled || firesOnWhen())) {
        isDisconnected = false;
        soundCtrl->PlaySound(soundConnect);
    }
    constexpr float kAtRest = 0.02f;
    if (isSpent && triggeredPercent < kAtRest) soundCtrl->PlaySound(soundOnDoubleAction);
    isSpent = isPulled || (isSpent && triggeredPercent >= kAtRest);
    if (rodObj) rodObj->LookToPointRotate(rodLookTo->position());
}

void DoubleActionTrigger::check(const Complaint& report) {
    Trigger::check(report);
    if (!goesWithHammer) return;
    constexpr float kMost = 0.8f;
    const float pull = (toAngle.y - onCockedAngle.y) / (toAngle.y - fromAngle.y);
    const float draw = (hammer->DoubleActionEndAngle.y - hammer->fromAngle.y) /
                       (hammer->CockedAngle.y - hammer->fromAngle.y);
    // Each takes the other along: so much is left of the way back after one turn of that.
    if (pull / kRelease * draw > kMost)
        report("the cocked hammer takes it so far back that neither would come home again");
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
