// Keeps the weapon in its place between the widgets, whatever the window's shape.
#pragma once

#include "engine/scene/component.h"

class Rect;

// On the camera. It moves without turning, so that `target` shows in the middle of one of the places.
class MenuCamera : public Component {
public:
    FIELD(Object*, target);
    FIELD(Vec2, room);  // width and height around the target that have to be seen
    // Widgets straight on the canvas. The first one that is there at the moment counts.
    FIELD(std::vector<Rect*>, places);

    void frameUpdate() override;

private:
    bool isPlaced = false;
    Vec2 screen{0};
};
