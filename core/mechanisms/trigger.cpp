#include "core/mechanisms/trigger.h"

#include "engine/scene/scene.h"

namespace {

constexpr float kReturnSpeed = 180;  // degrees for each second

}  // namespace

void Trigger::afterOnAllAttach() {
    object->setLocalEuler(toAngle);
    triggeredPercent = 0;
}

void Trigger::afterOnUpdate() {
    if (touchedDown) {
        Rotate(restAngle(), limitAngle());
    } else {
        SpringRotate(kReturnSpeed * kFrameTime, restAngle());
    }
    triggeredPercent = getFromToAnglePercentRotation(1, toAngle, fromAngle);
}
