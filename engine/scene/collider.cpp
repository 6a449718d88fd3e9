/*
 * Answers where a collider is and whether a ray meets it. Both rest on `placed()`, which works out
 * transform, box and ball once and reuses them until the object moves or gets another form. Rays
 * are tested against the ball, then the box, and only then the shape itself, so that most are
 * turned away cheaply.
 */
#include "engine/scene/collider.h"

#include <btBulletDynamicsCommon.h>

#include "engine/scene/bullet.h"

COMPONENT(Collider);

struct Collider::Placed {
    btTransform at;
    btVector3 low, high;  // the ends of the box around it
    btVector3 middle;     // of the ball around that box
    float radiusSquared;
    unsigned moves;  // of the object until then
    bool isKnown = false;
};

Collider::Collider() : last(std::make_unique<Placed>()) {}
// Defined here because `unique_ptr` needs the whole of `Placed` to delete it.
Collider::~Collider() = default;

void Collider::make(std::shared_ptr<const Form> itsForm) {
    form = std::move(itsForm);
    // The object need not have moved, so its count of moves would not give the new form away.
    last->isKnown = false;
}

void Collider::takeFrom(const Component& pattern) {
    const auto& other = static_cast<const Collider&>(pattern);
    isTrigger = other.isTrigger;
    make(other.form);
}

btCollisionShape* Collider::shape() const {
    return form ? form->shape.get() : nullptr;
}

// Needs a form; callers that may have none ask `shape()` first.
const Collider::Placed& Collider::placed() const {
    if (last->isKnown && last->moves == object->moves()) return *last;
    last->at =
        toBullet(object->position() + object->rotation() * form->middle, object->rotation() * form->turn);
    form->shape->getAabb(last->at, last->low, last->high);
    last->middle = (last->low + last->high) * 0.5f;
    // A little larger, so that rounding never lets the ball turn away a ray that touches the box.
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
    const auto* convex = dynamic_cast<const btConvexShape*>(shape());
    if (!convex) return bounds();
    const btTransform& at = place();
    Box around;
    for (int axis = 0; axis < 3; ++axis) {
        for (const btScalar side : {-1, 1}) {
            btVector3 outwards(0, 0, 0);
            outwards[axis] = side;
            // A vector times the basis turns from world to shape, where the farthest point is
            // looked up; `at` brings that point back.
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
    // Pythagoras, for a direction of length 1: a middle at (3, 4, 0) and a ray along x give 25 - 9
    // = 16, so it passes at distance 4.
    if (toMiddle.length2() - along * along > now.radiusSquared) return std::nullopt;
    // Goes in as the end of the stretch to test, 1 being all of it, and comes out as the fraction
    // where the ray enters.
    btScalar entry = 1;
    btVector3 side;
    const bool isInBox = TestPointAgainstAabb2(now.low, now.high, origin);
    if (!isInBox && !btRayAabb(origin, toBullet(ray.at(length)), now.low, now.high, entry, side))
        return std::nullopt;
    // The shape can't begin before its box does. A hit beyond `nearest` may still be returned when
    // the box begins sooner.
    if (!isInBox && entry * length > nearest) return std::nullopt;
    // Moving and turning keep lengths, so the distance found in the shape's own space holds in the
    // world.
    const auto distance = form->entryOf(
        {fromBullet(now.at.invXform(origin)), fromBullet(toBullet(ray.direction) * now.at.getBasis())});
    return distance && *distance <= length ? distance : std::nullopt;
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
