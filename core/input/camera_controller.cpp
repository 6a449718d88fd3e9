#include "core/input/camera_controller.h"

#include <algorithm>
#include <utility>

#include "catalogue/prefs_controller.h"
#include "core/input/multi_touch_controller.h"
#include "engine/platform/input.h"
#include "engine/scene/collider.h"
#include "engine/scene/scene.h"
#include "engine/ui/rect.h"

COMPONENT(CameraController);

namespace {

constexpr float kTiltRate = 3.5f;
constexpr float kGlideRate = 15;
constexpr float kLookRate = 120;
constexpr float kWheelRate = 10;
constexpr float kWheelStep = 0.25f;
constexpr float kPinchGain = -4;
// Units for each width of the screen and unit of depth: somewhat more than is seen there.
constexpr float kPan = 2;
constexpr float kUsualShape = 16.0f / 9;
constexpr float kWayBack = 5;
constexpr float kFloorScale = 12;
constexpr float kClosest = -0.7f;
// What lies below the rig stays in the picture.
constexpr float kFarthestAside = 0.9f;
constexpr int kPasses = 12;       // until the view is found
constexpr float kZoomed = 0.05f;  // less is no zoom of the user's

// The length of the smallest thing that a finger can take, seen from above.
float smallestIn(const Scene& scene) {
    float smallest = 1;
    for (const auto& thing : scene.objects()) {
        if (thing->layer() != Layer::touchable) continue;
        Box box;
        for (int i = 0; const auto* collider = thing->get<Collider>(i); ++i)
            box.add(collider->bounds());
        if (!box.isEmpty()) smallest = std::min(smallest, std::max(box.size().x, box.size().z));
    }
    return smallest;
}

}  // namespace

void CameraController::created() {
    start = scene = {object->localPosition(), depth(), 0};
    farthest = min_zoom;
    nearest = max_zoom;
    smallest = smallestIn(object->scene());
}

void CameraController::sceneStart() {
    moveDirection = PrefsController::invertCameraMove ? -1.0f : 1.0f;
    FloorSizeCoeff = object->parent()->parent()->localScale().x / kFloorScale;
}

void CameraController::begin(std::vector<Box> needed) {
    shown = std::move(needed);
    turned.clear();
    isUsers = false;
    // Nearer there would be no room for all that.
    current_zoom_dif = std::min(depth() - start.depth, 0.0f);
    findStart();
    // Of the user's zoom only what has room in this game is left.
    KeepZoom();
    isUsers = std::abs(current_zoom_dif) > kZoomed;
}

void CameraController::turnOver(float middle, std::vector<Box> weapon) {
    const auto across = [middle](Vec3 place) { return Vec3(2 * middle - place.x, place.y, place.z); };
    for (Box& box : shown) {
        const Box before = std::exchange(box, Box());
        box.add(across(before.min));
        box.add(across(before.max));
    }
    turned = std::move(weapon);
    if (!isUsers) return findStart();
    object->setPosition(across(object->position()));
    start.rig = viewOfAll().rig;
    start.middle = 2 * middle - start.middle;
}

Vec2 CameraController::pictureAt(float away) const {
    const float height = 2 * away * std::tan(glm::radians(Camera->get<::Camera>()->fieldOfView) / 2);
    return Vec2(height * input().screen.x / input().screen.y, height);
}

Box CameraController::openPart() const {
    return {Vec3(Vec2(widgetEdges.x, widgetEdges.w) / canvasSize(), 0),
            Vec3(Vec2(1) - Vec2(widgetEdges.z, widgetEdges.y) / canvasSize(), 0)};
}

// Go back and aside from the middle of the scene until all that is shown lies between the widgets.
CameraController::View CameraController::viewOfAll() {
    const Box open = openPart();
    const Vec3 place = object->localPosition();
    const float near = depth();
    const Quat turn = Camera->rotation();
    Box all;
    for (const Box& thing : shown)
        all.add(thing);
    const float middle = std::exchange(start.middle, all.centre().x);
    object->setLocalPosition(scene.rig);
    float away = -scene.depth;
    for (int pass = 0; pass < kPasses && !shown.empty(); ++pass) {
        placeCamera(-away);
        Camera->setRotation(towardsCentre());
        Box seen;
        for (const auto* boxes : {&shown, &turned}) {
            for (const Box& thing : *boxes)
                seen.add(seenOnScreen(thing));
        }
        const Vec2 part = Vec2(seen.size()) / Vec2(open.size());
        away = std::max(away * std::max(part.x, part.y), -max_zoom);
        const Vec2 aside = Vec2(seen.centre() - open.centre()) * pictureAt(away);
        object->setPosition(object->position() + Vec3(aside.x, 0, aside.y));
        keepInBounds();
    }
    const View view{object->localPosition(), -away, start.middle};
    object->setLocalPosition(place);
    placeCamera(near);
    Camera->setRotation(turn);
    start.middle = middle;
    return view;
}

void CameraController::findStart() {
    startedIn = input().screen;
    const View view = viewOfAll();
    const Vec2 before = std::exchange(between, pictureAt(1) * Vec2(openPart().size()));
    farthest = std::min(farthest, view.depth);
    if (!isUsers) return take(view);
    if (!chosen) chosen = {start.depth, depth(), before};
    const Vec2 narrower = chosen->between / between;
    const float back = std::max(narrower.x, narrower.y);
    start.depth = chosen->start * back;
    farthest = std::min(farthest, chosen->depth * back);
    placeCamera(chosen->depth * back);
    KeepZoom();
}

void CameraController::take(const View& view) {
    start = view;
    object->setLocalPosition(view.rig);
    farthest = std::min(min_zoom, view.depth);
    // There the smallest part is as large as a fingertip.
    nearest = std::max(max_zoom, std::min(kClosest, -smallest / Grasp::kFingertip / pictureAt(1).y));
    setDepth(view.depth + current_zoom_dif);
    Camera->setRotation(towardsCentre());
}

// Where it is seen: 0 to 1 across the screen.
Box CameraController::seenOnScreen(const Box& thing) const {
    Box seen;
    for (const Vec3 corner : thing.corners())
        seen.add(Camera->get<::Camera>()->toViewport(corner));
    return seen;
}

bool CameraController::isSeen(const Box& thing, const Box& part) const {
    const Box seen = seenOnScreen(thing);
    return glm::all(glm::greaterThan(Vec2(seen.min), Vec2(part.min))) &&
           glm::all(glm::lessThan(Vec2(seen.max), Vec2(part.max)));
}

void CameraController::frameUpdate() {
    if (input().screen != startedIn) findStart();
    if (PrefsController::doesTiltMoveView()) {
        tilt();
    } else {
        glide();
    }
    if (PrefsController::useCameraLookToCenter) {
        Camera->setRotation(nlerpClamped(Camera->rotation(), towardsCentre(), kFrameTime * kLookRate));
    }
}

void CameraController::tilt() {
    const Vec3 size = moveBoundsObj->bounds().size();
    const Vec3 tilted = input().acceleration;
    const Vec3 target =
        moveBoundsObj->object->position() + Vec3(size.x * tilted.x, 0, size.z * tilted.y) * moveDirection;
    object->setPosition(blend(object->position(), target, kFrameTime * kTiltRate));
    keepInBounds();
}

void CameraController::glide() {
    const float narrowness = std::min(input().screen.x / input().screen.y / kUsualShape, 1.0f);
    const float reach = kPan * -depth() * narrowness * FloorSizeCoeff;
    object->setPosition(object->position() + vCamMoveSpeed * moveDirection / input().screen.x * reach);
    keepInBounds();
    vCamMoveSpeed = blend(vCamMoveSpeed, Vec3(0), kFrameTime * kGlideRate);
}

void CameraController::keepInBounds() {
    const Vec3 inside = moveBoundsObj->bounds().nearestPoint(object->position());
    object->setPosition(moveTowards(object->position(), inside, kWayBack));
}

Quat CameraController::towardsCentre() const {
    const Vec2 most = pictureAt(-depth()) / 2.0f * kFarthestAside;
    const Vec3 below = object->position();
    Vec3 lookPoint = (below - moveBoundsObj->object->position()) / 2.0f;
    // Straight down on what lies there, where that is not the middle of the table.
    if (!shown.empty()) lookPoint.x = (below.x + start.middle) / 2;
    lookPoint.x = glm::clamp(lookPoint.x, below.x - most.x, below.x + most.x);
    lookPoint.z = glm::clamp(lookPoint.z, below.z - most.y, below.z + most.y);
    return lookAlong(lookPoint - Camera->position(), object->up());
}

void CameraController::ResetPosition() {
    object->setLocalPosition(start.rig);
    Camera->setRotation(towardsCentre());
}

void CameraController::MoveSpeed(Vec3 screenDelta) {
    constexpr float kMoved = 0.1f;  // pixels: two fingers that pinch never have quite the same middle
    vCamMoveSpeed = {screenDelta.x, 0, screenDelta.y};
    if (glm::length(screenDelta) > kMoved) takeOver();
}

void CameraController::StartZoom(Vec2 fingersApart) {
    vTouchDiffStart = fingersApart;
    zoomBeforeZooming = depth();
}

void CameraController::Zoom(Vec2 fingersApart) {
    const float closer = (glm::length(vTouchDiffStart) - glm::length(fingersApart)) / input().screen.x;
    setDepth(zoomBeforeZooming + closer * (nearest - farthest) * kPinchGain);
    takeOver();
    frameUpdate();
}

void CameraController::Zoom(float wheel) {
    if (wheel != 0) takeOver();
    current_zoom_dif =
        glm::clamp(current_zoom_dif + wheel * kWheelStep, farthest - start.depth, nearest - start.depth);
    setDepth(blend(depth(), start.depth + current_zoom_dif, kFrameTime * kWheelRate));
}

void CameraController::takeOver() {
    isUsers = true;
    chosen.reset();
}

void CameraController::KeepZoom() {
    current_zoom_dif = depth() - start.depth;
}

void CameraController::setDepth(float newDepth) {
    placeCamera(glm::clamp(newDepth, farthest, nearest));
}

void CameraController::placeCamera(float newDepth) {
    const Vec3 place = Camera->localPosition();
    Camera->setLocalPosition({place.x, place.y, newDepth});
}

float CameraController::getZoomPercent() const {
    return (depth() - farthest) / (nearest - farthest);
}
