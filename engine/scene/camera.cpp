/*
 * Converts between world and screen with the same measure both ways: the tangent of half the field
 * of view, which is half the picture's height at distance 1. The eye looks along its own z axis.
 */
#include "engine/scene/camera.h"

#include <cmath>

#include "engine/platform/input.h"

COMPONENT(Camera);

Eye Camera::eye() const {
    return {object->position(), object->rotation(), fieldOfView, nearest, farthest};
}

Ray Camera::rayThrough(Vec2 screenPoint) const {
    const Vec2 screen = input().screen;
    const float height = std::tan(glm::radians(fieldOfView) / 2);
    const float x = (2 * screenPoint.x / screen.x - 1) * height * screen.x / screen.y;
    const float y = (2 * screenPoint.y / screen.y - 1) * height;
    return {object->position(), object->rotation() * normalised({x, y, 1})};
}

Vec3 Camera::toViewport(Vec3 point) const {
    const Vec2 screen = input().screen;
    const Vec3 seen = glm::inverse(object->rotation()) * (point - object->position());
    // Half the picture's height at the point's distance. With 90 degrees, a point 2 ahead and 1 up
    // gives 2, and so (1 / 2 + 1) / 2 = 0.75.
    const float height = std::tan(glm::radians(fieldOfView) / 2) * seen.z;
    // Level with the eye there is no place on the screen, and the divisions would fail.
    if (height == 0) return {0, 0, 0};
    return {(seen.x / (height * screen.x / screen.y) + 1) / 2, (seen.y / height + 1) / 2, seen.z};
}

Vec3 Camera::toScreen(Vec3 point) const {
    return toViewport(point) * Vec3(input().screen, 1);
}

Box Camera::toScreen(const Box& box) const {
    Box seen;
    for (const Vec3 corner : box.corners())
        seen.add(toScreen(corner));
    return seen;
}
