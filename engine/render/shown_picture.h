// What the window shows now. Most of the time nothing moves: then a new frame need not be drawn, but for one
// that is drawn with care.
#pragma once

#include <vector>

#include "engine/render/renderer.h"

// How a frame is to be drawn, after the one that was shown last.
enum class Redraw {
    no,
    quickly,  // something moves
    finely,   // nothing has moved for a few steps
    sheets,   // over a scene that was drawn finely only flat pictures have changed
};

class ShownPicture {
public:
    // What the next frame asks for. It is the one shown from then on. What was shown last may lack something
    // that has come to light.
    Redraw turnTo(const Frame& frame, Vec2 screen, bool wasIncomplete);
    // The window lost what it showed, or is to show it in another way.
    void forget() { isKnown = false; }

private:
    static constexpr int kStepsUntilStill = 8;

    bool isSameScene(const Frame& frame, Vec2 screen) const;

    Frame shown;  // its lists are kept here
    std::vector<Drawable> drawables;
    std::vector<Spark> sparks;
    std::vector<Sheet> sheets;
    Vec2 size{0};
    bool isKnown = false;
    int stillFor = 0;  // steps
};
