#include "engine/render/shown_picture.h"

#include <algorithm>

namespace {

constexpr float kUnseen = 2e-4f;  // units: springs and links tremble by less where they rest

bool looksTheSame(const Drawable& one, const Drawable& other) {
    Drawable there = other;
    there.toWorld = one.toWorld;
    if (one != there) return false;
    for (int column = 0; column < 4; ++column) {
        if (glm::any(glm::greaterThan(glm::abs(one.toWorld[column] - other.toWorld[column]), Vec4(kUnseen))))
            return false;
    }
    return true;
}

}  // namespace

bool ShownPicture::isSameScene(const Frame& frame, Vec2 screen) const {
    return isKnown && size == screen && shown.eye == frame.eye &&
           shown.lightDirection == frame.lightDirection && shown.flashPower == frame.flashPower &&
           shown.flash == frame.flash && shown.flashColour == frame.flashColour && shown.sky == frame.sky &&
           std::ranges::equal(drawables, frame.drawables, looksTheSame) &&
           std::ranges::equal(sparks, frame.sparks);
}

Redraw ShownPicture::turnTo(const Frame& frame, Vec2 screen, bool wasIncomplete) {
    const bool hasMoved = !isSameScene(frame, screen);
    const bool hasNewSheets = !std::ranges::equal(sheets, frame.sheets);
    if (hasMoved) {
        shown = frame;
        drawables.assign(frame.drawables.begin(), frame.drawables.end());
        sparks.assign(frame.sparks.begin(), frame.sparks.end());
        shown.drawables = {};
        shown.sparks = {};
        shown.sheets = {};
        size = screen;
        isKnown = true;
        stillFor = 0;
    } else if (stillFor <= kStepsUntilStill) {
        ++stillFor;
    }
    if (hasNewSheets) sheets.assign(frame.sheets.begin(), frame.sheets.end());

    if (stillFor < kStepsUntilStill)
        return hasMoved || hasNewSheets || wasIncomplete ? Redraw::quickly : Redraw::no;
    if (stillFor == kStepsUntilStill || wasIncomplete) return Redraw::finely;
    return hasNewSheets ? Redraw::sheets : Redraw::no;
}
