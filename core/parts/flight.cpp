#include "core/parts/flight.h"

#include <algorithm>

#include "engine/scene/object.h"
#include "engine/scene/rigid_body.h"
#include "engine/scene/scene.h"

Vec2 wayThrown(const RigidBody& body) {
    constexpr float kThrown = 0.35f;  // seconds
    constexpr float kFarthest = 1;
    const Vec2 shift = Vec2(body.velocity().x, body.velocity().z) * kThrown;
    return shift * std::min(kFarthest / std::max(glm::length(shift), kFarthest), 1.0f);
}

void Flight::begin(Object& thing, Vec3 itsEnd, Quat pose, float height, float itsSeconds, float spin) {
    from = thing.position();
    turnedFrom = thing.rotation();
    to = itsEnd;
    turnedTo = pose;
    top = height;
    seconds = itsSeconds;
    spun = spin;
    share = 0;
    isStraight = false;
    thing.get<RigidBody>()->setKinematic(true);
}

bool Flight::step(Object& thing) {
    constexpr float kComesDown = 0.7f;  // after so much of the time: then it is over its place
    share = std::min(share + kFrameTime / seconds, 1.0f);
    const float eased = isStraight ? share * share : glm::smoothstep(0.0f, kComesDown, share);
    const float raised = glm::mix(from.y, top, std::min(3 * share, 1.0f));
    const float lowered = isStraight ? eased : glm::smoothstep(kComesDown, 1.0f, share);
    thing.setPosition(
        {glm::mix(from.x, to.x, eased), glm::mix(raised, to.y, lowered), glm::mix(from.z, to.z, eased)});
    thing.setRotation(aroundAxis(kUp, spun * share) * slerpClamped(turnedFrom, turnedTo, eased));
    return share < 1;
}

void Flight::end(Object& thing, float speed) const {
    thing.setPosition(to);
    thing.setRotation(turnedTo);
    auto& body = *thing.get<RigidBody>();
    body.setKinematic(false);
    body.setVelocity(-kUp * speed);
}
