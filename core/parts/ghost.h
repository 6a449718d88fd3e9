// A see-through copy of a part, which shows where that is to go.
#pragma once

#include <utility>
#include <vector>

#include "engine/scene/component.h"

class Ghost : public Component {
public:
    Object* of = nullptr;
    const Object* ledBy = nullptr;  // it goes along with that one's, though the part doesn't ride on it
    // What is only there to be seen on the part, and its copies.
    std::vector<std::pair<const Object*, Object*>> trimmings;

    // Look as the part does now: springs are pressed, cartridges used up.
    void followLook();
};
