// Moves of a part within its bounds: drags, springs, and the tests on where it is and which way it is pushed.
#include "core/parts/detail_controller.h"
#include "core/parts/hand.h"
#include "core/parts/legs.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"

namespace {

constexpr float kLookLength = 20;
constexpr float kAheadOfCamera = 10;

// The point of the segment next to p: past an end it is that end itself, to the last bit.
Vec3 clampToSegment(Vec3 p, Vec3 start, Vec3 end) {
    const Vec3 direction = end - start;
    const float length = glm::length(direction);
    if (length == 0) return start;
    const Vec3 along = direction / length;
    const float travel = glm::dot(p - start, along);
    if (travel <= 0) return start;
    return travel >= length ? end : start + along * travel;
}

const Object* endOf(const Object* bounds) {
    return bounds->child(0);
}

}  // namespace

const Camera& DetailController::camera() const {
    if (!eye) eye = object->scene().findOne<Camera>();
    return *eye;
}

void DetailController::keepInBounds(const Object* bounds) {
    if (!bounds) return;
    if (endOf(bounds)) return keepInBounds(bounds, endOf(bounds));
    const auto* area = bounds->get<Collider>();
    if (area && area->enabled) object->setPosition(area->bounds().nearestPoint(object->position()));
}

void DetailController::keepInBounds(const Object* p1, const Object* p2) {
    object->setPosition(clampToSegment(object->position(), p1->position(), p2->position()));
}

Vec3 DetailController::alongPath(const Object* path) {
    return endOf(path)->position() - path->position();
}

float DetailController::shareOfPath(const Object* path, Vec3 place) {
    const Vec3 direction = alongPath(path);
    const float length = glm::dot(direction, direction);
    return length > 0 ? glm::dot(place - path->position(), direction) / length : 0;
}

float DetailController::getInCurrentBoundsPercentPosition(const Object* bounds) const {
    return getInCurrentBoundsPercentPosition(bounds, endOf(bounds));
}

float DetailController::getInCurrentBoundsPercentPosition(const Object* p1, const Object* p2) const {
    if (table && table->isImaginedOn(p1)) return table->progress();
    const Vec3 start = p1->position();
    return glm::length(object->position() - start) / glm::length(p2->position() - start);
}

void DetailController::setInCurrentBoundsPercentPosition(float percent, const Object* bounds) {
    if (endOf(bounds)) setInCurrentBoundsPercentPosition(percent, bounds, endOf(bounds));
}

void DetailController::setInCurrentBoundsPercentPosition(float percent, const Object* p1, const Object* p2) {
    const Vec3 start = p1->position();
    object->setPosition(start + (p2->position() - start) * percent);
    keepInBounds(p1, p2);
}

// The step of every drag and spring; the caller then keeps the part in its bounds.
void DetailController::Move(Vec3 toMove, Vec3 pose) {
    object->setPosition(moveTowards(object->position(), toMove, kMoveSpeed * kFrameTime));
    object->turnTowards(pose, kTurnSpeed * kFrameTime);
}

// So far a rising point seems to move away, to eyes that look down on the table from the user's side.
static Vec3 overTable(Vec3 direction) {
    constexpr float kRise = 0.3f;
    return {direction.x, 0, direction.z + kRise * direction.y};
}

Vec3 DetailController::seenWay(Vec3 direction) {
    return normalised(overTable(direction));
}

float DetailController::seenShare(Vec3 direction) {
    constexpr float kLeast = 0.6f;  // a hand is not that fine
    return std::max(glm::length(overTable(normalised(direction))), kLeast);
}

float DetailController::pushAlong(Vec3 direction) const {
    return glm::dot(moveDelta, isLedByFinger ? seenWay(direction) : normalised(direction));
}

bool DetailController::isLedTo(Vec3 direction) const {
    return headsFor(direction) > kHandHeadsThere && glm::dot(drag(), seenWay(direction)) > kHandTrembles;
}

bool DetailController::isLedAcross(const Object* path) const {
    if (!endOf(path) || draggedBy() < kHandTells) return false;
    constexpr float kShort = 0.5f;  // one that leads towards the eye hardly shows its way
    const auto seen = [this](Vec3 from, Vec3 direction) {
        return Vec2(camera().toScreen(from + normalised(direction)) - camera().toScreen(from));
    };
    const Vec2 along = seen(touchPivotObj->position(), alongPath(path));
    const auto isAcross = [&](Vec3 direction) {
        const Vec2 led = seen(touch_next, direction);
        const float share = glm::length(along) / std::max(glm::length(led), 1.0f);
        return share > kShort &&
               std::abs(glm::dot(along, led)) < kHandGoesAcross * glm::length(along) * glm::length(led);
    };
    return isAcross(heading) && isAcross(drag());
}

Vec3 DetailController::fingersWay(const Object* p1, const Object* p2) const {
    const Vec3 path = normalised(p2->position() - p1->position());
    return path * (pushAlong(path) / (isLedByFinger ? seenShare(path) : 1));
}

void DetailController::deltaMove(Vec3 pose) {
    const Object* end = moveBoundsObj ? endOf(moveBoundsObj) : nullptr;
    const Vec3 direction = end ? fingersWay(moveBoundsObj, end) : Vec3(moveDelta.x, 0, moveDelta.z);
    Move(object->position() + direction, pose);
    keepInBounds();
}

Vec3 DetailController::placeUnder(Vec3 finger) const {
    const Vec3 held = touchPivotObj->position() - object->position();
    const Ray ray = camera().rayThrough(Vec2(camera().toScreen(finger - held)));
    const float distance = Plane({0, -1, 0}, {0, touchHeight, 0}).distanceAlong(ray);
    return ray.at(distance < 0 ? kAheadOfCamera : distance);
}

Vec3 DetailController::placeMeant() const {
    return dragged < kHandMeansIt ? object->position() : placeUnder(touchWanted);
}

void DetailController::freeMove(Vec3 pose) {
    Move(placeInHand(), pose);
    keepInBounds();
}

void DetailController::springMove(Vec3 springForce, Vec3 pose) {
    moveDelta = springForce;
    isLedByFinger = false;
    Move(object->position() + springForce, pose);
    keepInBounds();
}

bool DetailController::pushed(const Object* pusher, Vec3 direction) {
    if (glm::dot(object->position() - pusher->position(), direction) >= 0) return false;
    object->setPosition(pusher->position());
    keepInBounds();
    return true;
}

bool DetailController::pushedToEnd(const Object* pusher) {
    return pushed(pusher, endOf(moveBoundsObj)->position() - moveBoundsObj->position());
}

bool DetailController::pushedToStart(const Object* pusher) {
    return pushed(pusher, moveBoundsObj->position() - endOf(moveBoundsObj)->position());
}

Vec3 DetailController::getLocalMoveDirection() const {
    const Object* parent = object->parent();
    return {pushAlong(parent->right()), pushAlong(parent->up()), pushAlong(parent->forward())};
}

Vec3 DetailController::getLocalRelativePosition(Vec3 testPoint, Vec3 anchorPoint) const {
    return glm::inverse(object->parent()->rotation()) * (testPoint - anchorPoint);
}

bool DetailController::standsAt(const Object* point) const {
    return same(object->position(), point->position());
}

bool DetailController::isSeenOverWay(const Collider* zone, Vec3 seat, Vec3 checkPoint) const {
    if (!zone->enabled || !zone->object->isActive() || zone->object->layer() != Layer::zone) return false;
    Ray ray = camera().rayThrough(Vec2(camera().toScreen(checkPoint)));
    // Where on the way the ray comes nearest to it, there the zone is looked for.
    const Vec3 entry = zone->object->position();
    const Vec3 direction = seat - entry;
    const auto aside = [&](Vec3 v) { return v - ray.direction * glm::dot(v, ray.direction); };
    const Vec3 seen = aside(direction);
    const float length = glm::dot(seen, seen);
    if (length > 0) ray.origin -= direction * clamp01(glm::dot(aside(ray.origin - entry), seen) / length);
    return zone->meets(ray, kLookLength).has_value();
}

float DetailController::getToPointScreenPDistance(Vec3 checkPoint) const {
    return glm::length(camera().toScreen(object->position()) - camera().toScreen(checkPoint)) /
           input().screen.x;
}
