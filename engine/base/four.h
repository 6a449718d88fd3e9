// Four numbers that are reckoned with at once, each as it would be alone.
#pragma once

#include "engine/base/maths.h"

using Four = float __attribute__((vector_size(16)));

inline Four four(float one) {
    return Four{one, one, one, one};
}

// Four vectors, or four times the same one. Sums are taken in the order in which those of Vec3 are.
struct Vec3x4 {
    Four x, y, z;

    Vec3x4() : x{}, y{}, z{} {}
    Vec3x4(Vec3 v) : x(four(v.x)), y(four(v.y)), z(four(v.z)) {}
    Vec3x4(Four itsX, Four itsY, Four itsZ) : x(itsX), y(itsY), z(itsZ) {}

    void set(int index, Vec3 v) {
        x[index] = v.x;
        y[index] = v.y;
        z[index] = v.z;
    }
    Vec3 get(int index) const { return {x[index], y[index], z[index]}; }
};

inline Vec3x4 operator-(const Vec3x4& a, const Vec3x4& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
inline Vec3x4 operator*(const Vec3x4& a, const Vec3x4& b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}
inline Four dot(const Vec3x4& a, const Vec3x4& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
inline Vec3x4 cross(const Vec3x4& a, const Vec3x4& b) {
    return {a.y * b.z - b.y * a.z, a.z * b.x - b.z * a.x, a.x * b.y - b.x * a.y};
}
inline Four least(Four a, Four b) {
    return b < a ? b : a;
}
inline Four most(Four a, Four b) {
    return a < b ? b : a;
}

// For which of them it holds, as bits: 1 for the first, 8 for the last. What compares two fours is such an
// answer.
using FourAnswers = int __attribute__((vector_size(16)));
inline unsigned bitsOf(FourAnswers answers) {
    using Halves = unsigned long long __attribute__((vector_size(16)));
    const auto halves = reinterpret_cast<Halves>(answers & FourAnswers{1, 2, 4, 8});
    const unsigned long long both = halves[0] | halves[1];
    return static_cast<unsigned>(both | both >> 32);
}
