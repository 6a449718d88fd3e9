#include "core/mechanisms/fire_control/striker_trigger.h"

#include "engine/scene/scene.h"

COMPONENT(StrikerTrigger);

void StrikerTrigger::afterOnStart() {
    Trigger::afterOnStart();
    striker->isUnderSear = !off(slide);
    striker->drawnBack = [this] {
        return striker->isCocked && !isDisconnected ? draws * triggeredPercent : 0.0f;
    };
    striker->releasedWhen = [this] { return !isDisconnected && triggeredPercent > releasePull; };
}

void StrikerTrigger::afterOnAllAttach() {
    Trigger::afterOnAllAttach();
    object->setLocalEuler(fromAngle);
    isDisconnected = isBladePressed = false;
}

void StrikerTrigger::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    constexpr float kOnItsFace = 0.01f;
    const Collider* beside = object->get<Collider>(1);
    isBladePressed =
        !beside || glm::distance(beside->bounds().nearestPoint(pivot_point), pivot_point) > kOnItsFace;
    Trigger::onTouchDown(touch_position, pivot_point, touchIndex);
}

Vec3 StrikerTrigger::limitAngle() const {
    const bool isBlocked =
        blockedAngle != kNowhere && !isBladePressed && object->localEuler().y > blockedAngle.y - 1;
    return isBlocked ? blockedAngle : fromAngle;
}

void StrikerTrigger::afterOnUpdate() {
    Trigger::afterOnUpdate();
    const bool isPulled = triggeredPercent >= connectsBelow;
    // Only a slide that is back cuts it off, not one on its way off the frame.
    if (slide->isInside() && !slide->isOnFirePosition()) {
        isDisconnected |= isPulled;
    } else if (isDisconnected && !isPulled) {
        isDisconnected = false;
        soundCtrl->PlaySound(soundConnect);
    }
    if (!bladeObj) return;
    const bool isIn = isPulled || (touchedDown && isBladePressed);
    bladeObj->SpringRotate(360 * kFrameTime, isIn ? bladeObj->toAngle : bladeObj->fromAngle);
}
