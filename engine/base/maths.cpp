/*
 * Holds the rules by which rotations, angles and rays are reckoned. Euler angles become
 * quaternions and are read back through a matrix, and the turning and comparing functions work on
 * the quaternions. As q and -q are the same rotation, comparing, measuring and mixing take care of
 * the sign. Rounding is met with clamps and small thresholds, so that no NaN comes out of asin or
 * acos.
 */
#include "engine/base/maths.h"

#include <cmath>

#include <glm/gtc/matrix_transform.hpp>

namespace {

// The dot product of unit quaternions is the cosine of half the angle between them, so this allows
// about 0.16 degrees.
constexpr float kSameDot = 1 - 1e-6f;

float wrapDegrees(float degrees) {
    float wrapped = std::fmod(degrees, 360.0f);
    // -30 becomes 330. A tiny negative angle plus 360 rounds to 360 itself, which the next line
    // turns into 0; adding 0.0f there makes -0 a plain 0.
    if (wrapped < 0) wrapped += 360;
    return wrapped >= 360 ? 0 : wrapped + 0.0f;
}

}  // namespace

float Plane::distanceAlong(const Ray& ray) const {
    const float towards = glm::dot(normal, ray.direction);
    // A ray almost parallel to the plane would divide by next to nothing.
    if (std::abs(towards) < 1e-12f) return 0;
    return -(glm::dot(normal, ray.origin) + offset) / towards;
}

std::array<Vec3, 8> Box::corners() const {
    std::array<Vec3, 8> all;
    // Bits 0, 1 and 2 choose x, y and z: corner 5 is binary 101, so max.x, min.y, max.z.
    for (unsigned i = 0; i < all.size(); ++i)
        all[i] = {(i & 1 ? max : min).x, (i & 2 ? max : min).y, (i & 4 ? max : min).z};
    return all;
}

bool Box::contains(Vec3 p) const {
    return glm::all(glm::greaterThanEqual(p, min)) && glm::all(glm::lessThanEqual(p, max));
}

float blend(float from, float to, float fraction) {
    return from + (to - from) * clamp01(fraction);
}

Vec3 blend(Vec3 from, Vec3 to, float fraction) {
    return from + (to - from) * clamp01(fraction);
}

float moveTowards(float from, float to, float step) {
    // From 5 to 2 by 1 gives 4. Within reach the target itself is returned, so repeated steps
    // arrive exactly.
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

Vec3 moveTowards(Vec3 from, Vec3 to, float step) {
    const Vec3 way = to - from;
    const float length = glm::length(way);
    return length <= step || length == 0 ? to : from + way * (step / length);
}

bool same(Quat a, Quat b) {
    return std::abs(glm::dot(a, b)) > kSameDot;
}

Quat fromEuler(Vec3 degrees) {
    const Vec3 r = glm::radians(degrees);
    // The rightmost factor turns first: z, then x, then y.
    return glm::angleAxis(r.y, kUp) * glm::angleAxis(r.x, kRight) * glm::angleAxis(r.z, kForward);
}

Vec3 toEuler(Quat q) {
    const glm::mat3 m = glm::mat3_cast(glm::normalize(q));  // m[column][row], m = Ry * Rx * Rz
    // m[2][1] is -sin(x). Rounding may carry it just past 1, where asin gives NaN.
    const float sinX = glm::clamp(-m[2][1], -1.0f, 1.0f);
    Vec3 angles;
    angles.x = std::asin(sinX);
    // Near 90 degrees cos(x) vanishes, and with it both arguments of each atan2 below.
    if (std::abs(sinX) < 0.999999f) {
        angles.y = std::atan2(m[2][0], m[2][2]);
        angles.z = std::atan2(m[0][1], m[1][1]);
    } else {  // looking straight up or down: y and z turn about the same axis, so y takes it all
        angles.y = std::atan2(-m[0][2], m[0][0]);
        angles.z = 0;
    }
    return wrapEuler(glm::degrees(angles));
}

Vec3 toEuler(Quat q, Vec3 near) {
    const Vec3 angles = toEuler(q);
    // (10, 0, 0) and (170, 180, 180) are the same rotation.
    const Vec3 other = wrapEuler({180 - angles.x, angles.y + 180, angles.z + 180});
    const auto apart = [&](Vec3 form) {
        const Vec3 turn = wrapEuler(form - near);
        // The way round the circle may be shorter: 350 and 10 are 340 apart one way, 20 the other.
        const Vec3 least = glm::min(turn, 360.0f - turn);
        return least.x + least.y + least.z;
    };
    return apart(other) < apart(angles) ? other : angles;
}

Vec3 wrapEuler(Vec3 d) {
    return {wrapDegrees(d.x), wrapDegrees(d.y), wrapDegrees(d.z)};
}

Quat aroundAxis(Vec3 unitAxis, float degrees) {
    return glm::angleAxis(glm::radians(degrees), unitAxis);
}

Quat turnTowards(Quat from, Quat to, float degrees) {
    const float between = angleBetween(from, to);
    // With 90 degrees between and 30 allowed, the fraction is a third. Returning `to` early also
    // avoids dividing by 0 when both are equal.
    return between <= degrees ? to : slerpClamped(from, to, degrees / between);
}

Quat slerpClamped(Quat from, Quat to, float fraction) {
    return glm::normalize(glm::slerp(from, to, clamp01(fraction)));
}

Quat nlerpClamped(Quat from, Quat to, float fraction) {
    const float f = clamp01(fraction);
    // With opposite signs the mix would go the long way round.
    if (glm::dot(from, to) < 0) to = -to;
    const Quat mixed = from * (1 - f) + to * f;
    return glm::length(mixed) > 1e-12f ? glm::normalize(mixed) : kNoRotation;
}

Quat lookAlong(Vec3 direction, Vec3 up) {
    const Vec3 forward = normalised(direction);
    if (forward == Vec3(0)) return kNoRotation;
    Vec3 right = normalised(glm::cross(up, forward));
    if (right == Vec3(0)) {  // the direction runs along `up`: any right axis will do, but always the same one
        // The helper axis must not run along the direction as well, or this cross product would be
        // zero too.
        right = normalised(glm::cross(std::abs(forward.x) < 0.9f ? kRight : kForward, forward));
    }
    return glm::normalize(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

float angleBetween(Vec3 a, Vec3 b) {
    const float lengths = std::sqrt(glm::dot(a, a) * glm::dot(b, b));
    if (lengths < 1e-15f) return 0;
    return glm::degrees(std::acos(glm::clamp(glm::dot(a, b) / lengths, -1.0f, 1.0f)));
}

float angleBetween(Quat a, Quat b) {
    // By the sine of the half angle: the cosine cannot tell small angles apart.
    const Quat way = glm::inverse(a) * b;
    const float sine = glm::length(Vec3(way.x, way.y, way.z));
    // The absolute value of w picks the shorter of the two ways round.
    return glm::degrees(2 * std::atan2(sine, std::abs(way.w)));
}

float roundEven(float value) {
    return std::nearbyintf(value);
}

float roundEven(float value, int decimals) {
    const double scale = std::pow(10.0, decimals);
    // 0.125 to two decimals is 12.5, which goes to the even 12 and gives 0.12.
    return static_cast<float>(std::nearbyint(static_cast<double>(value) * scale) / scale);
}
