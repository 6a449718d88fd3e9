#include "engine/scene/collider.h"

#include <algorithm>
#include <array>
#include <cmath>

#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>
#include <btBulletDynamicsCommon.h>

#include "engine/base/four.h"
#include "engine/scene/bullet.h"

namespace {

// Bullet rounds shapes off by this much; its own default is as thick as a small part.
constexpr float kMargin = 0.003f;
// So far beside a small shape a ray may still be told to meet it.
constexpr float kFalselyMet = 0.05f;

// How far the shape reaches in its own space, in directions all around: a ray that passes beyond misses it.
class Reach {
public:
    explicit Reach(const btConvexShape& shape) {
        for (size_t i = 0; i < ways().size(); ++i) {
            for (int place = 0; place < 4; ++place) {
                const btVector3 way = toBullet(ways()[i].get(place));
                most[i][place] = way.dot(shape.localGetSupportingVertex(way));
                least[i][place] = way.dot(shape.localGetSupportingVertex(-way));
            }
        }
    }
    // Where the ray comes so near to it; endless when it never does.
    float entryOf(const Ray& ray, float apart) const {
        Four enters = four(-1e30f);
        Four leaves = four(1e30f);
        for (size_t i = 0; i < ways().size(); ++i) {
            const Four from = dot(ways()[i], ray.origin);
            const Four perUnit = 1.0f / dot(ways()[i], ray.direction);
            const Four one = (least[i] - apart - from) * perUnit;
            const Four other = (most[i] + apart - from) * perUnit;
            enters = ::most(enters, ::least(one, other));
            leaves = ::least(leaves, ::most(one, other));
        }
        const float entry = std::max({enters[0], enters[1], enters[2], enters[3]});
        const bool isMissed = entry > std::min({leaves[0], leaves[1], leaves[2], leaves[3]});
        return isMissed ? std::numeric_limits<float>::infinity() : entry;
    }

private:
    using Ways = std::array<Vec3x4, 4>;
    static const Ways& ways() {
        static const Ways all = [] {
            Ways ways;
            int count = 0;
            for (const Vec3 way : {kRight, kUp, kForward})
                ways[0].set(count++, way);
            for (; count < 16; ++count) {
                const float up = 1 - (static_cast<float>(count) - 2.5f) / 13;
                const float turn = 2.4f * static_cast<float>(count);
                const float aside = std::sqrt(1 - up * up);
                ways[static_cast<size_t>(count / 4)].set(
                    count % 4, {aside * std::cos(turn), up, aside * std::sin(turn)});
            }
            return ways;
        }();
        return all;
    }
    std::array<Four, 4> least, most;
};

}  // namespace

COMPONENT(Collider);

struct Collider::Placed {
    btTransform at;
    btVector3 low, high;  // the ends of the box around it
    btVector3 middle;     // of the ball around that box
    float radiusSquared;
    unsigned moves;  // of the object until then
    bool isKnown = false;
    // Worked out when a ray comes near; copies of an object share it.
    const Reach& reachOf(const btCollisionShape& shape) {
        if (!reach) reach = std::make_shared<Reach>(static_cast<const btConvexShape&>(shape));
        return *reach;
    }
    std::shared_ptr<const Reach> reach;
};

Collider::Collider() : last(std::make_unique<Placed>()) {}
Collider::~Collider() = default;

void Collider::take(std::unique_ptr<btCollisionShape> shape, Kind kind, Vec3 centre, Quat turned) {
    solid = std::move(shape);
    solid->setMargin(kMargin);
    form = kind;
    middle = centre;
    turn = turned;
    last->isKnown = false;
    last->reach.reset();
}

void Collider::makeBox(Vec3 centre, Vec3 size, Quat turned) {
    take(std::make_unique<btBoxShape>(toBullet(size * 0.5f)), box, centre, turned);
}

void Collider::makeSphere(Vec3 centre, float radius) {
    take(std::make_unique<btSphereShape>(radius), sphere, centre, kNoRotation);
}

void Collider::makeCapsule(Vec3 from, Vec3 to, float radius) {
    const Vec3 way = to - from;
    // Bullet's capsule stands upright; lookAlong lays its forward axis along the way.
    const Quat standing = lookAlong(way) * aroundAxis(kRight, 90);
    take(std::make_unique<btCapsuleShape>(radius, glm::length(way)), capsule, (from + to) * 0.5f, standing);
}

void Collider::makeHull(const std::vector<Vec3>& points) {
    Box around;
    for (Vec3 point : points)
        around.add(point);
    auto shape = std::make_unique<btConvexHullShape>();
    for (Vec3 point : points)
        shape->addPoint(toBullet(point - around.centre()), false);
    shape->setMargin(kMargin);  // before its box is worked out, which holds the margin
    shape->recalcLocalAabb();
    take(std::move(shape), hull, around.centre(), kNoRotation);
}

void Collider::takeFrom(const Component& pattern) {
    const auto& other = static_cast<const Collider&>(pattern);
    isTrigger = other.isTrigger;
    form = other.form;
    middle = other.middle;
    turn = other.turn;
    solid = other.solid;
    last->reach = other.last->reach;
    last->isKnown = false;
}

const Collider::Placed& Collider::placed() const {
    if (last->isKnown && last->moves == object->moves()) return *last;
    last->at = toBullet(object->position() + object->rotation() * middle, object->rotation() * turn);
    solid->getAabb(last->at, last->low, last->high);
    last->middle = (last->low + last->high) * 0.5f;
    last->radiusSquared = last->middle.distance2(last->high) * 1.01f;
    last->moves = object->moves();
    last->isKnown = true;
    return *last;
}

const btTransform& Collider::place() const {
    return placed().at;
}

Box Collider::bounds() const {
    return {fromBullet(placed().low), fromBullet(placed().high)};
}

Box Collider::snugBounds() const {
    const auto* convex = dynamic_cast<const btConvexShape*>(solid.get());
    if (!convex) return bounds();
    const btTransform& at = place();
    Box around;
    for (int axis = 0; axis < 3; ++axis) {
        for (const btScalar side : {-1, 1}) {
            btVector3 outwards(0, 0, 0);
            outwards[axis] = side;
            around.add(fromBullet(at * convex->localGetSupportingVertex(outwards * at.getBasis())));
        }
    }
    return around;
}

std::optional<float> Collider::meets(const Ray& ray, float length, float nearest) const {
    const btVector3 origin = toBullet(ray.origin);
    const Placed& now = placed();
    const btVector3 toMiddle = now.middle - origin;
    const float along = toMiddle.dot(toBullet(ray.direction));
    if (toMiddle.length2() - along * along > now.radiusSquared) return std::nullopt;
    btScalar entry = 1;
    btVector3 side;
    const bool isInBox = TestPointAgainstAabb2(now.low, now.high, origin);
    if (!isInBox && !btRayAabb(origin, toBullet(ray.at(length)), now.low, now.high, entry, side))
        return std::nullopt;
    if (!isInBox && entry * length > nearest) return std::nullopt;
    const Ray own{fromBullet(now.at.invXform(origin)),
                  fromBullet(toBullet(ray.direction) * now.at.getBasis())};
    const Reach& reach = last->reachOf(*solid);
    if (reach.entryOf(own, kFalselyMet) > nearest) return std::nullopt;

    const bool isMissed = std::isinf(reach.entryOf(own, kMargin));

    // Only the short way through the box is searched: over a long one the search is not exact.
    const float before = isInBox ? 0 : std::max(0.0f, entry * length - kMargin);
    const float through = std::min(length - before, (now.high - now.low).length() + 2 * kMargin);
    const btVector3 from = toBullet(ray.at(before));
    const btVector3 to = toBullet(ray.at(before + through));
    static btCollisionObject carrier;  // Bullet wants one to hand back to the callback
    // Either way of searching misses a shape now and then: the first one small ones, the second long ones.
    for (const unsigned way : {btTriangleRaycastCallback::kF_UseGjkConvexCastRaytest,
                               btTriangleRaycastCallback::kF_UseSubSimplexConvexCastRaytest}) {
        if (isMissed && way == btTriangleRaycastCallback::kF_UseGjkConvexCastRaytest) continue;
        btCollisionWorld::ClosestRayResultCallback hit(from, to);
        hit.m_flags |= way;
        btCollisionWorld::rayTestSingle(btTransform(btQuaternion::getIdentity(), from),
                                        btTransform(btQuaternion::getIdentity(), to), &carrier, solid.get(),
                                        now.at, hit);
        if (hit.hasHit()) return before + hit.m_closestHitFraction * through;
    }
    return std::nullopt;
}

Box solidBounds(const Object& object) {
    Box box;
    for (int i = 0; const auto* collider = object.get<Collider>(i); ++i) {
        if (collider->shape() && Layer::isSolid(object.layer())) box.add(collider->bounds());
    }
    for (const Object* child : object.allChildren())
        box.add(solidBounds(*child));
    return box;
}
