// Vectors, rotations and the geometry that parts and cameras share. The space is left-handed, y up; angles
// are in degrees, and Euler angles turn by z, then x, then y.
#pragma once

#include <array>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Mat4 = glm::mat4;
using Quat = glm::quat;

constexpr Vec3 kRight{1, 0, 0};
constexpr Vec3 kUp{0, 1, 0};
constexpr Vec3 kForward{0, 0, 1};
constexpr Quat kNoRotation{1, 0, 0, 0};

// A half-line; the direction has unit length.
struct Ray {
    Vec3 origin{0};
    Vec3 direction = kForward;

    Vec3 at(float distance) const { return origin + direction * distance; }
};

// An endless plane, given by its unit normal and any point on it.
struct Plane {
    Vec3 normal = kUp;
    float offset = 0;

    Plane() = default;
    Plane(Vec3 unitNormal, Vec3 point) : normal(unitNormal), offset(-glm::dot(unitNormal, point)) {}

    // The signed distance along the ray to the plane: negative when the plane lies behind, 0 when parallel.
    float distanceAlong(const Ray& ray) const;
};

// A box along the world's axes. A box made without corners is empty.
struct Box {
    Vec3 min{1e30f};
    Vec3 max{-1e30f};

    bool isEmpty() const { return min.x > max.x; }
    Vec3 size() const { return max - min; }
    Vec3 centre() const { return (min + max) * 0.5f; }
    bool contains(Vec3 p) const;
    Vec3 nearestPoint(Vec3 p) const { return glm::clamp(p, min, max); }
    void add(Vec3 p) {
        min = glm::min(min, p);
        max = glm::max(max, p);
    }
    void add(const Box& other) {
        min = glm::min(min, other.min);
        max = glm::max(max, other.max);
    }
    // In binary order: the first axis changes with each, the last one after four.
    std::array<Vec3, 8> corners() const;
};

inline float clamp01(float value) {
    return glm::clamp(value, 0.0f, 1.0f);
}
float blend(float from, float to, float fraction);
Vec3 blend(Vec3 from, Vec3 to, float fraction);  // the fraction is clamped to 0..1

// The value or point at most `step` nearer to the target; the target itself once it is in reach.
float moveTowards(float from, float to, float step);
Vec3 moveTowards(Vec3 from, Vec3 to, float step);

// The same to the last bit of use: closer than 0.00001.
inline bool same(Vec3 a, Vec3 b) {
    constexpr float kSameLength = 1e-5f;
    const Vec3 difference = a - b;
    return glm::dot(difference, difference) < kSameLength * kSameLength;
}
// Rotations that differ by less than a fraction of a degree.
bool same(Quat a, Quat b);

// A direction of unit length, or zero for a vector without length.
inline Vec3 normalised(Vec3 v) {
    const float length = glm::length(v);
    return length > 1e-12f ? v / length : Vec3(0);
}

Quat fromEuler(Vec3 degrees);
// Euler angles of a rotation, each in [0, 360).
Vec3 toEuler(Quat rotation);
// Each rotation can be told in two forms: the one that is nearer to these angles.
Vec3 toEuler(Quat rotation, Vec3 near);
// The same angles brought into [0, 360).
Vec3 wrapEuler(Vec3 degrees);

Quat aroundAxis(Vec3 unitAxis, float degrees);
// Turn along the shortest arc, by at most `degrees`.
Quat turnTowards(Quat from, Quat to, float degrees);
Quat slerpClamped(Quat from, Quat to, float fraction);
// Normalised linear interpolation; the factors need not have unit length.
Quat nlerpClamped(Quat from, Quat to, float fraction);
// The rotation whose forward axis runs along `direction`, with its up axis as near to `up` as that allows.
Quat lookAlong(Vec3 direction, Vec3 up = kUp);
// The unsigned angle between two directions.
float angleBetween(Vec3 a, Vec3 b);
// The angle of the shortest turn from one rotation to the other.
float angleBetween(Quat a, Quat b);

// The nearest whole number, halves to the even neighbour.
float roundEven(float value);
// Rounded to so many decimals, halves to the even neighbour; reckoned in double precision.
float roundEven(float value, int decimals);
