// Turns of a part: by the finger, by a spring, by a percent between two poses.
#include <algorithm>

#include "core/parts/detail_controller.h"
#include "core/parts/legs.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

namespace {

// From end to end, for the finger on a small lever, and on a round knob: the middle of that goes no further
// than the last of these.
constexpr float kShortestWay = 0.05f;
constexpr float kSameSide = 0.5f;  // cosine
constexpr float kWayOfKnob = 0.12f;
constexpr float kRoundKnob = 0.02f;

bool isAxis(int axis) {
    return axis >= 0 && axis <= 2;
}

}  // namespace

float DetailController::getFromToAnglePercentRotation(int axis, Vec3 from, Vec3 to) const {
    if (!isAxis(axis) || from[axis] == to[axis]) return 0;
    if (table && table->isImaginedTurning(from, to)) return table->progress();
    float percent = (object->localEuler()[axis] - from[axis]) / (to[axis] - from[axis]);
    if (percent > 1) percent = 2 - percent;
    return std::abs(percent);
}

void DetailController::setFromToAnglePercentRotation(Vec3 from, Vec3 to, float percent) {
    // The ends themselves, so that their angles read back as they were set.
    if (percent <= 0) return object->setLocalEuler(from);
    if (percent >= 1) return object->setLocalEuler(to);
    object->setLocalRotation(slerpClamped(fromEuler(from), fromEuler(to), percent));
}

void DetailController::setFromToAnglePercentRotation(int axis, Vec3 from, Vec3 to, float percent) {
    if (!isAxis(axis)) return;
    Vec3 angles = from;
    angles[axis] = from[axis] + (to[axis] - from[axis]) * percent;
    object->setLocalEuler(angles);
}

Vec3 DetailController::heldLever() const {
    if (smallLever != Vec3(0)) return object->rotation() * smallLever;
    return touch_next + touchToLever - object->position();
}

float DetailController::getTouchRotateDelta() const {
    const Vec3 step = touch_next - touch_current;
    const Vec3 now = heldLever();
    const Vec3 axis = object->parent()->up();
    float turn = 0;
    if (smallLever != Vec3(0)) {
        // The finger is never quite where the small lever is: it counts how far it goes the same way.
        turn = glm::degrees(glm::dot(glm::cross(axis, now), step) / glm::dot(now, now));
    } else {
        turn = std::copysign(angleBetween(now - step, now), glm::dot(glm::cross(now - step, now), axis));
    }
    return roundEven(turn, 1) / static_cast<float>(game->UpdateMultiplier);
}

void DetailController::Rotate(Vec3 upTo, Vec3 downTo, float keptTo) {
    const Vec3 angles = object->localEuler();
    const float arc = glm::radians(std::abs(getTouchRotateDelta())) * glm::length(heldLever());
    const float gone = glm::distance(touch_next, touch_current) / static_cast<float>(game->UpdateMultiplier);
    const float kept = gone > 0 ? arc / gone : 1;
    const float turn = getTouchRotateDelta() / glm::clamp(kept, keptTo, 1.0f);
    const float turned = angles.y + turn;
    if (turned >= upTo.y) {
        object->setLocalEuler(upTo);
    } else if (turned <= downTo.y) {
        object->setLocalEuler(downTo);
    } else if (angles.x == 0 && angles.z == 0) {
        object->setLocalEuler({0, turned, 0});  // the same turn, with the angle kept to the last bit
    } else {
        object->setRotation(aroundAxis(object->parent()->up(), turn) * object->rotation());
    }
}

Vec3 DetailController::armTo(Vec3 point) const {
    return glm::inverse(object->rotation()) * (point - object->position());
}

Vec3 DetailController::leverWay(Vec3 from, Vec3 to, const Vec3* heldAt) const {
    const auto wayOf = [&](Vec3 arm) {
        return object->parent()->rotation() * (fromEuler(to) * arm - fromEuler(from) * arm);
    };
    const Vec3 direction = heldAt        ? wayOf(armTo(*heldAt))
                           : touchedDown ? wayOf(armTo(touchPivotObj->position()))
                                         : Vec3(0);
    // What is held by its axis turns as if it were held by its middle, but for a round knob. So does a bolt
    // that is held by its body: else that would turn the other way where it lies across the axis from its
    // handle.
    const Vec3 wayOfMiddle = wayOf(touchedDown ? armToMiddle : armTo(solidBounds(*object).centre()));
    const float length = glm::length(direction);
    const bool isSameSide = glm::dot(direction, wayOfMiddle) > kSameSide * length * glm::length(wayOfMiddle);
    if (length > kShortestWay && (isSameSide || length > glm::length(wayOfMiddle))) return direction;
    return glm::length(wayOfMiddle) > kRoundKnob ? wayOfMiddle : normalised(direction) * kWayOfKnob;
}

Vec3 DetailController::leverWayFor(Vec3 push, int axis, Vec3 from, Vec3 to, float done) const {
    constexpr float kHalfRound = 150;  // degrees
    constexpr float kAhead = 0.25f;
    const Vec3 whole = leverWay(from, to);
    const bool isSeenAsArc = axis == 1 && std::abs(to[axis] - from[axis]) > kHalfRound;
    if (!isSeenAsArc) return whole;
    const auto there = [&](float share) { return glm::mix(from, to, share); };
    const auto keptTo = [&](Vec3 way) { return glm::dot(normalised(push), seenWay(way)); };
    const Vec3 round = leverWay(there(done - kAhead), there(done + kAhead));
    std::vector<std::pair<float, Vec3>> ways = {{std::abs(keptTo(round)), round}};
    // Straight over to an end it goes only with a push that leads there.
    const Vec3 on = done < 1 ? leverWay(there(done), to) : Vec3(0);
    const Vec3 back = done > 0 ? leverWay(from, there(done)) : Vec3(0);
    ways.emplace_back(keptTo(on), on);
    ways.emplace_back(-keptTo(back), back);
    return normalised(std::ranges::max_element(ways, {}, &std::pair<float, Vec3>::first)->second) *
           glm::length(whole);
}

void DetailController::RotateByDeltaMove(int axis, Vec3 from, Vec3 to) {
    const float done = getFromToAnglePercentRotation(axis, from, to);
    const Vec3 direction = leverWayFor(moveDelta, axis, from, to, done);
    const float turn =
        pushAlong(direction) / std::max(glm::length(direction) * seenShare(direction), kShortestWay);
    setFromToAnglePercentRotation(axis, from, to, clamp01(done + turn));
}

void DetailController::SpringRotate(float rotateSpeed, Vec3 to_angle) {
    object->turnTowards(to_angle, rotateSpeed);
}

void DetailController::LookToPointRotate(Vec3 lookToPointPosition) {
    object->setRotation(lookAlong(lookToPointPosition - object->position(), object->parent()->up()));
}

void DetailController::turnPointTowards(const Object* ownPoint, Vec3 target) {
    const Vec3 axis = object->parent()->up();
    const Vec3 now = ownPoint->position() - object->position();
    const Vec3 wanted = target - object->position();
    // Angles in the plane of the turn; what points along the axis plays no part.
    const Vec3 across = glm::cross(axis, now);
    const float turn =
        glm::degrees(std::atan2(glm::dot(wanted, across), glm::dot(wanted, glm::cross(across, axis))));
    const Vec3 angles = object->localEuler();
    object->setLocalEuler({angles.x, angles.y + turn, angles.z});
}
