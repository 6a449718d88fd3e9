// Vectors and rotations on their way to the physics library and back. Only the files that speak to it include
// this.
#pragma once

#include <LinearMath/btTransform.h>

#include "engine/base/maths.h"

inline btVector3 toBullet(Vec3 v) {
    return {v.x, v.y, v.z};
}
inline Vec3 fromBullet(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}
inline btQuaternion toBullet(Quat q) {
    return {q.x, q.y, q.z, q.w};
}
inline Quat fromBullet(const btQuaternion& q) {
    return {q.w(), q.x(), q.y(), q.z()};
}
inline btTransform toBullet(Vec3 position, Quat rotation) {
    return btTransform(toBullet(rotation), toBullet(position));
}
