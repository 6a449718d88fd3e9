// The eye of the scene, and the way between points of the scene and points of the screen.
#pragma once

#include "engine/render/renderer.h"
#include "engine/scene/component.h"

class Camera : public Component {
public:
    FIELD(float, fieldOfView, 45, Range{1, 179});  // degrees, top to bottom
    FIELD(float, nearest, 0.05f, kAbove0);
    FIELD(float, farthest, 60, kAbove0);

    // The ray from the eye through a point of the screen, in pixels from the bottom left.
    Ray rayThrough(Vec2 screenPoint) const;
    // Where a point of the scene shows: pixels from the bottom left, and how far before the eye it lies.
    Vec3 toScreen(Vec3 point) const;
    // Around where a box shows.
    Box toScreen(const Box& box) const;
    // The same with 0 to 1 across the screen in place of pixels.
    Vec3 toViewport(Vec3 point) const;

    Eye eye() const;
};
