#include "core/parts/landing.h"

#include <algorithm>

#include "core/parts/detail_controller.h"
#include "core/parts/fingers.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "core/parts/workbench.h"
#include "engine/scene/footprint.h"

namespace {

constexpr float kSpeed = 4;         // units for each second
constexpr float kTurnSpeed = 540;   // degrees
constexpr float kShortest = 0.15f;  // seconds
constexpr float kLongest = 0.3f;
constexpr float kClear = 0.03f;     // so far from others it stays where it is let go
constexpr float kTouches = -0.03f;  // ... and so far it may lie over them once it has fallen
constexpr float kJitter = 0.02f;    // of one that lies still
constexpr float kFalls = 2;         // units a second: faster a thin part would get into the table
constexpr float kLaysDown = 0.8f;   // ... and it would be thrown over
// So far over the table it is let go: it touches that one step later, to be heard, and doesn't get into it.
constexpr float kDrop = (kLaysDown + 9.81f * kFrameTime) * kFrameTime;
constexpr float kSunk = 0.005f;  // into the table: less isn't seen
constexpr int kLiesStill = 8;    // steps
constexpr int kMostGlides = 4;   // where there is no room it lies as it does
constexpr int kMostSteps = 40;   // until it begins the last one: then the user sees where things are

}  // namespace

void Landing::remember(const DetailController& part) {
    constexpr float kStill = 0.15f;  // units a second
    lay.reset();
    if (!liesLoose(part) || glm::length(part.object->get<RigidBody>()->velocity()) > kStill) return;
    lay = Lying{part.object->position(), part.object->rotation()};
}

void Landing::begin(DetailController& part, Vec3 place, Quat pose, Vec3 speed) {
    constexpr float kFliesFor = 0.25f;  // seconds
    constexpr float kInHand = 0.1f;
    Object& object = *part.object;
    object.get<RigidBody>()->setKinematic(false);  // it may be gliding: then the finger leaves only now
    if (lay && part.isClick()) {
        const Vec3 direction = lay->place - object.position();
        now = done;
        fall();
        glide(part, {direction.x, direction.z}, lay->turn, straight);
        flight.endAt(lay->place);
        isPutBack = true;
        return;
    }
    const Vec3 from = object.position();
    const Quat held = object.rotation();
    object.setPosition(place);
    const Vec3 grip = part.heldAt();
    const Vec3 middle = snugBounds(object).centre();
    object.setRotation(pose);
    const bool isOnEnd = standsOnEnd(object);
    if (isOnEnd) pose = aroundAxis(kForward, 90) * pose;
    object.setRotation(pose);
    // A pin that is laid over hardly shows where along it that is held.
    const Vec3 seen = isOnEnd ? middle : grip;
    const Vec3 turned = isOnEnd ? snugBounds(object).centre() : part.heldAt();
    const float down = snugBounds(object).min.y;
    object.setPosition(place + wayDownAsSeen(object.scene(), seen, seen.y - turned.y + down) + seen - turned);
    object.setPosition(object.position() + Vec3(speed.x, 0, speed.z) * kFliesFor);
    const Vec2 shift = wayToLie(part, kClear);
    const Vec3 way = object.position() - from;
    object.setPosition(from);
    object.setRotation(held);
    now = done;
    fall();
    isLaidDown = true;
    const bool isThere = shift == Vec2(0) && glm::distance(from, place) < kInHand;
    glide(part, Vec2(way.x, way.z) + shift, pose, isThere ? straight : overOthers);
}

void Landing::fall() {
    if (now == gliding) return;
    now = falling;
    still = glides = age = 0;
    isLaidDown = false;
}

void Landing::flyOut(DetailController& part) {
    constexpr float kSpin = 360;  // degrees
    Object& object = *part.object;
    const Vec3 from = object.position();
    const Vec2 thrown = wayThrown(*object.get<RigidBody>());
    object.setPosition(from + Vec3(thrown.x, 0, thrown.y));
    const Vec2 shift = thrown + wayToLie(part, kClear);
    object.setPosition(from);
    now = done;
    fall();
    glide(part, shift, object.rotation(), overOthers, kSpin);
}

void Landing::glide(DetailController& part, Vec2 shift, Quat pose, Path path, float spin) {
    Object& object = *part.object;
    now = gliding;
    isPutBack = false;
    ++glides;
    const Vec3 from = object.position();
    const Quat held = object.rotation();
    const float top = path == straight ? from.y : std::max(from.y, part.onTouchYDelta1);
    object.setPosition(from + Vec3(shift.x, 0, shift.y));
    object.setRotation(pose);
    // Where there is no room it falls on others.
    const float rise = liesFree(object) ? kDrop - snugBounds(object).min.y : top - from.y;
    const Vec3 to = object.position() + kUp * rise;
    object.setPosition(to);
    room = solidBounds(object);
    object.setPosition(from);
    object.setRotation(held);
    const float seconds = std::max(glm::length(shift) / kSpeed, angleBetween(held, pose) / kTurnSpeed);
    flight.begin(object, to, pose, top, glm::clamp(seconds, kShortest, kLongest), spin);
    if (path == straight) flight.goStraight();
    // What lies on it stays there.
    auto& body = *object.get<RigidBody>();
    if (!body.isComingOut()) body.comeOutOf(part.game->rootDetail ? part.game->rootDetail->object : nullptr);
}

void Landing::arrive(DetailController& part) {
    auto* body = part.object->get<RigidBody>();
    if (now != gliding || !body) return;
    flight.end(*part.object, isPutBack ? 0 : kLaysDown);
    body->comeOutOf(nullptr);
    now = isPutBack ? done : falling;
    if (isPutBack) body->settle();
    still = 0;
}

bool Landing::isOver() const {
    return now == done || (now == falling && still >= kLiesStill);
}

void Landing::step(DetailController& part) {
    if (now == done) return;
    ++age;
    auto* body = part.object->get<RigidBody>();
    if (part.touchedDown || !body || !part.way().current().isLoose) {
        now = done;
    } else if (now == gliding) {
        if (!flight.step(*part.object)) arrive(part);
    } else {
        const Vec3 speed = body->velocity();
        if (speed.y < -kFalls) body->setVelocity({speed.x, -kFalls, speed.z});
        const Vec3 place = part.object->position();
        still = glm::distance(place, lain) < kJitter ? still + 1 : 0;
        if (still == 0) lain = place;
        // Nothing glides away from a hand that brings something to it.
        if (still < kLiesStill || part.game->fingers()->holdAnything()) return;
        now = done;
        // What hangs beside the weapon rolls down from its parts, and back to where it seems to hang.
        const int most = part.hangsBeside() ? 2 : 1;
        const bool mayGoOn = isLaidDown ? glides < most : age < kMostSteps && glides < kMostGlides;
        const Vec2 shift = mayGoOn ? wayToLie(part, kTouches) : Vec2(0);
        if (shift != Vec2(0)) return glide(part, shift, part.object->rotation(), overOthers);
        // Asleep it would stay in the table, which is still lifting out what has fallen into it.
        if (snugBounds(*part.object).min.y > -kSunk) body->settle();
    }
}
