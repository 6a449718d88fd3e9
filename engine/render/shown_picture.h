// What the window shows now. Most of the time nothing moves: then a new frame need not be drawn.
#pragma once

#include <vector>

#include "engine/render/renderer.h"

class ShownPicture {
public:
    // Whether the frame looks other than the one that was shown last. It is the one shown from then on.
    bool changesTo(const Frame& frame, Vec2 screen);
    // The window lost what it showed, or is to show it in another way.
    void forget() { isKnown = false; }

private:
    Frame shown;  // its lists are kept here
    std::vector<Drawable> drawables;
    std::vector<Spark> sparks;
    std::vector<Sheet> sheets;
    Vec2 size{0};
    bool isKnown = false;
};
