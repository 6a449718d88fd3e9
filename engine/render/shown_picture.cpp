#include "engine/render/shown_picture.h"

#include <algorithm>

bool ShownPicture::changesTo(const Frame& frame, Vec2 screen) {
    const bool isSame = isKnown && size == screen && shown.eye == frame.eye &&
                        shown.lightDirection == frame.lightDirection &&
                        shown.flashPower == frame.flashPower && shown.flash == frame.flash &&
                        shown.flashColour == frame.flashColour && shown.sky == frame.sky &&
                        std::ranges::equal(drawables, frame.drawables) &&
                        std::ranges::equal(sparks, frame.sparks) && std::ranges::equal(sheets, frame.sheets);
    if (isSame) return false;
    shown = frame;
    drawables.assign(frame.drawables.begin(), frame.drawables.end());
    sparks.assign(frame.sparks.begin(), frame.sparks.end());
    sheets.assign(frame.sheets.begin(), frame.sheets.end());
    shown.drawables = {};
    shown.sparks = {};
    shown.sheets = {};
    size = screen;
    return isKnown = true;
}
