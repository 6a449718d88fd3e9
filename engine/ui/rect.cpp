/*
 * Works out how large widgets are and how many pixels a unit has, both afresh from the window's
 * present size at each call. An extent is found by climbing to the nearest widget above, and so on
 * up to the canvas, then applying each size on the way back.
 */
#include "engine/ui/rect.h"

#include <algorithm>

#include "engine/platform/input.h"
#include "engine/ui/painter.h"

COMPONENT(Rect);

namespace {

Vec2 leastUpright = kLeastCanvas;

}  // namespace

void setLeastUprightCanvas(Vec2 least) {
    leastUpright = least;
}

// A window of 1000 by 1400 is not upright yet; one of 1000 by 1500 is.
bool isWindowUpright() {
    constexpr float kUpright = 1.4f;  // height to width
    return input().screen.y > kUpright * input().screen.x;
}

// The smaller ratio lets the least canvas fit both ways: 1920 by 1080 gives 2 and 1.5, so 1.5, and
// a canvas of 1280 by 720.
float pixelsPerUnit() {
    const Vec2 fitting = input().screen / (isWindowUpright() ? leastUpright : kLeastCanvas);
    // The lower bound keeps canvasSize() from dividing by zero when the window has no size.
    return std::max(std::min(fitting.x, fitting.y), 0.01f);
}

Vec2 canvasSize() {
    return input().screen / pixelsPerUnit();
}

std::optional<Vec2> anchorNamed(const std::string& name) {
    static const std::map<std::string, Vec2, std::less<>> anchors = {
        {"top left", {-0.5f, 0.5f}},
        {"top", {0, 0.5f}},
        {"top right", {0.5f, 0.5f}},
        {"left", {-0.5f, 0}},
        {"center", {0, 0}},
        {"right", {0.5f, 0}},
        {"bottom left", {-0.5f, -0.5f}},
        {"bottom", {0, -0.5f}},
        {"bottom right", {0.5f, -0.5f}},
    };
    const auto found = anchors.find(name);
    return found == anchors.end() ? std::nullopt : std::optional(found->second);
}

Vec2 Rect::extent() const {
    for (const Object* above = object->parent(); above; above = above->parent()) {
        if (const Rect* around = above->get<Rect>()) return extentIn(around->extent());
    }
    return extentIn(canvasSize());
}

// Each direction is decided by itself. Taking off more than there is around gives 0, never a
// negative extent.
Vec2 Rect::extentIn(Vec2 around) const {
    return {size.x > 0 ? size.x : std::max(around.x + size.x, 0.0f),
            size.y > 0 ? size.y : std::max(around.y + size.y, 0.0f)};
}

void Rect::check(const Complaint& report) {
    if (!anchorNamed(anchor)) report("there is no anchor '" + anchor + "'");
    if (!box.empty() && !findLook(box, {})) report("the style has no box '" + box + "'");
    if (object->get<Rect>(1)) report("one object can be only one widget");
}

void Rect::paint(Painter& painter) {
    if (const auto drawn = look(painter.state)) painter.addBox(*drawn, Vec2(0), painter.place.extent);
}
