#include "core/mechanisms/action/swing_handle.h"

#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(SwingHandle);

void SwingHandle::onUpdate() {
    TouchPoint::onUpdate();
    constexpr float kSpeed = 600;
    const bool isOut = swingsOut();
    const bool isOnOtherSide = angleFlipped != kNoAngle && game->rootDetail->isFlipped;
    const Vec3 out = isOnOtherSide ? angleFlipped : toAngle;
    const Quat before = object->localRotation();
    SpringRotate(kSpeed * kFrameTime, isOut ? out : fromAngle);
    if (same(object->localRotation(), before)) return;
    soundCtrl->setCanPlay(isOut ? soundClose : soundOpen, true);
    soundCtrl->tryPlaySound(isOut ? soundOpen : soundClose);
}
