#include "core/input/camera_controller.h"

#include "catalogue/prefs_controller.h"
#include "engine/platform/input.h"
#include "engine/scene/collider.h"
#include "engine/scene/scene.h"

COMPONENT(CameraController);

namespace {

constexpr float kTiltRate = 3.5f;
constexpr float kGlideRate = 15;
constexpr float kLookRate = 120;
constexpr float kWheelRate = 10;
constexpr float kWheelStep = 0.25f;
constexpr float kPinchGain = -4;
constexpr float kPanFarthest = 8;  // units for each width of the screen
constexpr float kPanLessNearest = 5;
constexpr float kWayBack = 5;
constexpr float kFloorScale = 12;

}  // namespace

void CameraController::sceneStart() {
    moveDirection = PrefsController::invertCameraMove ? -1.0f : 1.0f;
    startPosition = object->localPosition();
    startDepth = depth();
    FloorSizeCoeff = object->parent()->parent()->localScale().x / kFloorScale;
}

void CameraController::frameUpdate() {
    if (PrefsController::useAccelCamera && input().handheld) {
        tilt();
    } else {
        glide();
    }
    if (PrefsController::useCameraLookToCenter) {
        Camera->setRotation(nlerpClamped(Camera->rotation(), towardsCentre(), kFrameTime * kLookRate));
    }
}

void CameraController::tilt() {
    const Vec3 size = moveBoundsObj->get<Collider>()->bounds().size();
    const Vec3 tilted = input().acceleration;
    const Vec3 target =
        moveBoundsObj->position() + Vec3(size.x * tilted.x, 0, size.z * tilted.y) * moveDirection;
    object->setPosition(blend(object->position(), target, kFrameTime * kTiltRate));
    keepInBounds();
}

void CameraController::glide() {
    const float reach = kPanFarthest - kPanLessNearest * std::abs(getZoomPercent());
    object->setPosition(object->position() +
                        vCamMoveSpeed * moveDirection / input().screen.x * reach * FloorSizeCoeff);
    keepInBounds();
    vCamMoveSpeed = blend(vCamMoveSpeed, Vec3(0), kFrameTime * kGlideRate);
}

void CameraController::keepInBounds() {
    const Vec3 inside = moveBoundsObj->get<Collider>()->bounds().nearestPoint(object->position());
    object->setPosition(moveTowards(object->position(), inside, kWayBack));
}

Quat CameraController::towardsCentre() const {
    const Vec3 lookPoint = (object->position() - moveBoundsObj->position()) / 2.0f;
    return lookAlong(lookPoint - Camera->position(), object->up());
}

void CameraController::ResetPosition() {
    object->setLocalPosition(startPosition);
    Camera->setRotation(towardsCentre());
}

void CameraController::MoveSpeed(Vec3 screenDelta) {
    vCamMoveSpeed = {screenDelta.x, 0, screenDelta.y};
}

void CameraController::StartZoom(Vec2 fingersApart) {
    vTouchDiffStart = fingersApart;
    zoomBeforeZooming = depth();
}

void CameraController::Zoom(Vec2 fingersApart) {
    const float closer = (glm::length(vTouchDiffStart) - glm::length(fingersApart)) / input().screen.x;
    setDepth(zoomBeforeZooming + closer * (max_zoom - min_zoom) * kPinchGain);
    frameUpdate();
}

void CameraController::Zoom(float wheel) {
    current_zoom_dif =
        glm::clamp(current_zoom_dif + wheel * kWheelStep, min_zoom - startDepth, max_zoom - startDepth);
    setDepth(blend(depth(), startDepth + current_zoom_dif, kFrameTime * kWheelRate));
}

void CameraController::setDepth(float newDepth) {
    Vec3 place = Camera->localPosition();
    place.z = glm::clamp(newDepth, min_zoom, max_zoom);
    Camera->setLocalPosition(place);
}

float CameraController::getZoomPercent() const {
    return (depth() - min_zoom) / (max_zoom - min_zoom);
}
