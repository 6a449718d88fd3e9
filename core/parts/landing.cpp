#include "core/parts/landing.h"

#include <algorithm>

#include "core/game/game_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/detail_controller.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "engine/scene/footprint.h"

namespace {

constexpr float kSpeed = 2.5f;      // units for each second
constexpr float kTurnSpeed = 360;   // degrees
constexpr float kShortest = 0.15f;  // seconds
constexpr float kNearlyFlat = 5;    // degrees: it falls flat by itself
constexpr float kClear = 0.03f;     // so far from others it stays where it is let go
constexpr float kTouches = -0.03f;  // ... and so far it may lie over them once it has fallen
constexpr float kTrembles = 0.02f;
constexpr float kFalls = 2;     // units a second: faster a thin part would get into the table
constexpr int kLiesStill = 8;   // steps
constexpr int kMostGlides = 4;  // where there is no room it lies as it does

}  // namespace

void Landing::begin(DetailController& part, Quat pose) {
    Object& object = *part.object;
    object.get<RigidBody>()->setKinematic(false);  // it may be gliding: then the finger leaves only now
    const Quat held = object.rotation();
    object.setRotation(pose);
    if (standsOnEnd(object)) pose = aroundAxis(kForward, 90) * pose;
    object.setRotation(pose);
    const Vec2 way = wayToLie(part, kClear);
    object.setRotation(held);
    now = done;
    fall();
    const bool isAskew = angleBetween(held, pose) > kNearlyFlat;
    if (way != Vec2(0) || isAskew) glide(part, way, pose);
}

void Landing::fall() {
    if (now == gliding) return;
    now = falling;
    still = glides = 0;
}

void Landing::glide(DetailController& part, Vec2 way, Quat pose) {
    now = gliding;
    ++glides;
    from = part.object->position();
    to = {from.x + way.x, std::max(from.y, part.onTouchYDelta1), from.z + way.y};
    turnedFrom = part.object->rotation();
    turnedTo = pose;
    share = 0;
    seconds =
        std::max({glm::length(way) / kSpeed, angleBetween(turnedFrom, turnedTo) / kTurnSpeed, kShortest});
    part.object->get<RigidBody>()->setKinematic(true);
}

void Landing::arrive(DetailController& part) {
    auto* body = part.object->get<RigidBody>();
    if (now != gliding || !body) return;
    part.object->setPosition(to);
    part.object->setRotation(turnedTo);
    body->setKinematic(false);
    now = falling;
    still = 0;
}

void Landing::step(DetailController& part) {
    if (now == done) return;
    auto* body = part.object->get<RigidBody>();
    if (part.touchedDown || !body || !part.way().current().isLoose) {
        now = done;
    } else if (now == gliding) {
        share = std::min(share + kFrameTime / seconds, 1.0f);
        const float eased = share * share * (3 - 2 * share);
        const float raised = std::min(3 * share, 1.0f);  // first over what lies in the way
        part.object->setPosition(
            {glm::mix(from.x, to.x, eased), glm::mix(from.y, to.y, raised), glm::mix(from.z, to.z, eased)});
        part.object->setRotation(slerpClamped(turnedFrom, turnedTo, eased));
        if (share == 1) arrive(part);
    } else {
        const Vec3 speed = body->velocity();
        if (speed.y < -kFalls) body->setVelocity({speed.x, -kFalls, speed.z});
        const Vec3 place = part.object->position();
        still = glm::distance(place, lain) < kTrembles ? still + 1 : 0;
        if (still == 0) lain = place;
        // Nothing glides away from a hand that brings something to it.
        const MultiTouchController& fingers = *part.game->mtCtrl;
        if (still < kLiesStill || fingers.touchedDetail_1 || fingers.touchedDetail_2) return;
        now = done;
        const Vec2 way = wayToLie(part, kTouches);
        if (way != Vec2(0) && glides < kMostGlides) glide(part, way, part.object->rotation());
    }
}
