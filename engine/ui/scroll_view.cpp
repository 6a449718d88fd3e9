/*
 * Scrolls the first child by changing its local position within the limits that range() gives.
 * Dragging moves it at once and builds up speed, the wheel only adds speed, and frameUpdate lets
 * the content glide on and slow down. Limits are worked out anew each time, since view and content
 * may change size.
 */
#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/scene/scene.h"
#include "engine/ui/painter.h"

COMPONENT(ScrollView);

namespace {

constexpr float kFriction = 5;     // each second the speed falls to e^-5
constexpr float kWheelStep = 110;  // units a click takes the content

}  // namespace

const Rect* ScrollView::content() const {
    return object->childCount() > 0 ? object->child(0)->get<Rect>() : nullptr;
}

// Lowest position in x and y, highest in z and w. Content 1000 high at the top of a view of 400
// has 600 to spare and may go from 0 to 600; moving it up shows its lower part.
Vec4 ScrollView::range() const {
    const Rect* shown = content();
    if (!shown) return Vec4(0);
    const Vec2 view = extent();
    const Vec2 whole = shown->extentIn(view) * Vec2(shown->object->localScale());
    const Vec2 anchorPoint = anchorNamed(shown->anchor).value_or(Vec2(0));
    // With the content at its anchor, so much of it lies beyond either edge.
    const Vec2 spare = glm::max(whole - view, Vec2(0));
    return Vec4((anchorPoint - 0.5f) * spare, (anchorPoint + 0.5f) * spare);
}

bool ScrollView::canScroll() const {
    const Vec4 free = range();
    return free.x < free.z || free.y < free.w;
}

void ScrollView::move(Vec2 units) {
    const Rect* shown = content();
    if (!shown) return;
    const Vec4 free = range();
    const Vec3 before = shown->object->localPosition();
    const Vec2 place = glm::clamp(Vec2(before) + units, Vec2(free.x, free.y), Vec2(free.z, free.w));
    shown->object->setLocalPosition(Vec3(place, before.z));
}

void ScrollView::drag(Vec2 units) {
    isDragged = true;
    // Only part of the newest speed is taken in, so one uneven frame doesn't decide how the
    // content glides after release.
    speed = glm::mix(speed, units / kFrameTime, 0.4f);
    move(units);
}

void ScrollView::turnWheel(float clicks) {
    // A speed that fades at this rate covers about speed / kFriction in all, so the factor makes
    // one click worth about kWheelStep.
    speed.y -= clicks * kWheelStep * kFriction;
}

// Counts from the content's top. The first move goes to the top, the second up by what lies below
// the view: 650 in a view of 400 moves by 250.
void ScrollView::showDownTo(float units) {
    speed = Vec2(0);
    const float top = range().y - (content() ? content()->object->localPosition().y : 0);
    move({0, top});
    move({0, std::max(units - extent().y, 0.0f)});
}

void ScrollView::frameUpdate() {
    // drag() has moved the content already in this frame; gliding too would move it twice.
    if (std::exchange(isDragged, false)) return;
    // Without speed as well: the content may have become smaller.
    move(speed * kFrameTime);
    speed *= std::exp(-kFriction * kFrameTime);
    // Fading alone never reaches zero, so less than one unit a second counts as rest.
    if (glm::length(speed) < 1) speed = Vec2(0);
}

void ScrollView::paintBar(Painter& painter) const {
    const Vec4 free = range();
    const auto drawn = findLook("scroll-bar", painter.state);
    // Without content the range is empty, so this return also guards the use of content() and the
    // division below.
    if (free.y >= free.w || !drawn) return;
    const float height = painter.place.extent.y;
    // The bar's share of the height is the view's share of the content: 400 of 1000 gives 160, but
    // never less than 24.
    const float length = std::max(height * height / (height + free.w - free.y), 24.0f);
    const float way = (content()->object->localPosition().y - free.y) / (free.w - free.y);
    // `way` is 0 at the content's top and 1 at its end, which takes that bar's centre from 120
    // down to -120.
    const Vec2 centre(painter.place.extent.x / 2 - 4, (height - length) * (0.5f - way));
    painter.addBox(*drawn, centre, Vec2(4, length));
}
