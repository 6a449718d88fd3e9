// A solid shape on an object: what rays hit and bodies push against.
#pragma once

#include <limits>
#include <memory>
#include <optional>

#include "engine/scene/component.h"

class btCollisionShape;
class btTransform;

class Collider : public Component {
public:
    enum Kind { box, sphere, capsule, hull };

    Collider();
    ~Collider() override;

    // The shape in the object's own space. A box has its full size; a capsule's points are the centres of its
    // ends.
    void makeBox(Vec3 centre, Vec3 size, Quat turned = kNoRotation);
    void makeSphere(Vec3 centre, float radius);
    void makeCapsule(Vec3 from, Vec3 to, float radius);
    void makeHull(const std::vector<Vec3>& points);

    Kind kind() const { return form; }
    // Reports what enters and leaves it, and pushes nothing.
    bool isTrigger = false;

    // The box along the world's axes that holds the collider.
    Box bounds() const;
    // The same without room to spare where the shape is turned; it takes longer.
    Box snugBounds() const;
    // Where the ray meets it within that length, as the distance from the ray's origin. One that begins
    // beyond `nearest` need not be looked at closely.
    std::optional<float> meets(const Ray& ray, float length,
                               float nearest = std::numeric_limits<float>::max()) const;

    void takeFrom(const Component& pattern) override;

    // For the physics: the shape, and where it is in the world.
    btCollisionShape* shape() const { return solid.get(); }
    const btTransform& place() const;

private:
    struct Placed;

    const Placed& placed() const;
    void take(std::unique_ptr<btCollisionShape> shape, Kind kind, Vec3 centre, Quat turned);

    std::shared_ptr<btCollisionShape> solid;  // copies of an object share it
    Kind form = box;
    Vec3 middle{0};
    Quat turn = kNoRotation;
    std::unique_ptr<Placed> last;  // kept until the object moves: rays ask all colliders again and again
};

// The box around all that is solid on the object and below it; empty when nothing is.
Box solidBounds(const Object& object);
