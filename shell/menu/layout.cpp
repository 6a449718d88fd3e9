/*
 * Works out the places of widgets anew in each frame, so that a child switched off or a window
 * turned upright shows at once. Column and Grid set the positions of their children, while
 * UprightPlace moves the widget it sits on. Places count downwards from the top, hence the
 * negative y.
 */
#include "shell/menu/layout.h"

#include <algorithm>
#include <iterator>
#include <vector>

COMPONENT(Column);
COMPONENT(Grid);
COMPONENT(Room);
COMPONENT(UprightCanvas);
COMPONENT(UprightPlace);

Vec2 Column::extentIn(Vec2 around) const {
    Vec2 whole(Rect::extentIn(around).x, 0);
    for (const Object* child : object->allChildren()) {
        const Rect* rect = child->get<Rect>();
        // The gap goes between children only: heights of 20 and 30 with a gap of 5 make 55.
        if (rect && child->activeSelf()) whole.y += rect->extentIn(whole).y + (whole.y > 0 ? gap : 0);
    }
    return whole;
}

void Column::frameUpdate() {
    float top = 0;
    const Vec2 whole = extent();
    for (Object* child : object->allChildren()) {
        const Rect* rect = child->get<Rect>();
        if (!rect || !child->activeSelf()) continue;
        child->setLocalPosition(Vec3(child->localPosition().x, -top, 0));
        top += rect->extentIn(whole).y + gap;
    }
}

Vec2 Room::extentIn(Vec2 around) const {
    return glm::max(Rect::extentIn(around), least);
}

void Grid::check(const Complaint& report) {
    Rect::check(report);
    if (columns < 1 || uprightColumns < 1) report("a grid needs a column");
}

void Grid::frameUpdate() {
    std::vector<Object*> shown;
    std::ranges::copy_if(object->allChildren(), std::back_inserter(shown),
                         [](const Object* child) { return child->get<Rect>() && child->activeSelf(); });
    const int count = static_cast<int>(shown.size());
    // At least 1, even with no child shown, since the next lines divide by it.
    const int across = std::min(isWindowUpright() ? uprightColumns : columns, std::max(count, 1));
    const int down = (count + across - 1) / across;
    // Adding one gap lets every cell count with a gap behind it. A width of 208 with no margin, a
    // gap of 8 and 2 columns gives steps of 108 and widgets of 100, the last ending at 208.
    const Vec2 step = (extent() - 2 * margin + gap) / Vec2(across, down);
    for (int i = 0; i < count; ++i) {
        Object& child = *shown[static_cast<size_t>(i)];
        child.get<Rect>()->anchor = "top left";
        child.get<Rect>()->size = step - gap;
        child.setLocalPosition(Vec3(margin + step.x * static_cast<float>(i % across),
                                    -margin - step.y * static_cast<float>(i / across), 0));
    }
}

void UprightCanvas::created() {
    setLeastUprightCanvas(least);
}

UprightCanvas::~UprightCanvas() {
    // The least size is set outside this scene and would outlive it, so the usual one is put back.
    setLeastUprightCanvas(kLeastCanvas);
}

// Has to run before the first frameUpdate, which overwrites these values; they are the only record
// of the way back.
void UprightPlace::created() {
    const Rect* rect = object->get<Rect>();
    usual = {rect->anchor, Vec2(object->localPosition()), rect->size};
}

void UprightPlace::frameUpdate() {
    Rect* rect = object->get<Rect>();
    const Place place = isWindowUpright() ? Place{uprightAnchor.empty() ? usual.anchor : uprightAnchor,
                                                  uprightAt, uprightSize}
                                          : usual;
    rect->anchor = place.anchor;
    rect->size = place.size;
    object->setLocalPosition(Vec3(place.at, 0));
}
