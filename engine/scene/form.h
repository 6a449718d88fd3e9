// A convex form in an object's own space: what the physics pushes, and where a ray meets it.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/base/four.h"

class btCollisionShape;

class Form {
public:
    static std::shared_ptr<const Form> box(Vec3 centre, Vec3 size, Quat turned);
    static std::shared_ptr<const Form> sphere(Vec3 centre, float radius);
    // Between the centres of its round ends.
    static std::shared_ptr<const Form> capsule(Vec3 from, Vec3 to, float radius);
    static std::shared_ptr<const Form> hull(const std::vector<Vec3>& points);

    Form(std::unique_ptr<btCollisionShape> itsShape, Vec3 itsMiddle, Quat itsTurn);
    ~Form();

    // For Bullet, in a space of its own: it lies there in the object's.
    const std::unique_ptr<btCollisionShape> shape;
    const Vec3 middle;
    const Quat turn;

    // How far along a ray in the shape's space that enters it; none for one that begins inside.
    std::optional<float> entryOf(const Ray& ray) const {
        return faces.empty() ? meetRod(ray) : meetFaces(ray);
    }

private:
    // Of four faces at once the way outwards, and how far that is from the middle.
    struct Faces {
        Vec3x4 outwards;
        Four away{};
    };
    void setFaces(const std::vector<Vec3>& outwards);
    std::optional<float> meetFaces(const Ray& ray) const;
    std::optional<float> meetRod(const Ray& ray) const;

    std::vector<Faces> faces;  // none: it is round about its upright axis
    float radius = 0;
    float halfLength = 0;  // from the middle to the centre of either end
};
