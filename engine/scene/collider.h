// A solid shape on an object: what rays hit and bodies push against.
#pragma once

#include <limits>
#include <memory>
#include <optional>

#include "engine/scene/component.h"
#include "engine/scene/form.h"

class btTransform;

class Collider : public Component {
public:
    Collider();
    ~Collider() override;

    // Colliders that are alike may share their form.
    void make(std::shared_ptr<const Form> itsForm);
    void makeBox(Vec3 centre, Vec3 size, Quat turned = kNoRotation) { make(Form::box(centre, size, turned)); }
    void makeSphere(Vec3 centre, float radius) { make(Form::sphere(centre, radius)); }
    void makeCapsule(Vec3 from, Vec3 to, float radius) { make(Form::capsule(from, to, radius)); }
    void makeHull(const std::vector<Vec3>& points) { make(Form::hull(points)); }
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
    btCollisionShape* shape() const;
    const btTransform& place() const;

private:
    struct Placed;

    const Placed& placed() const;

    std::shared_ptr<const Form> form;
    std::unique_ptr<Placed> last;  // kept until the object moves: rays ask all colliders again and again
};

// The box around all that is solid on the object and below it; empty when nothing is.
Box solidBounds(const Object& object);
