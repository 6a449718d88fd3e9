#include "shell/menu/layout.h"

COMPONENT(Column);
COMPONENT(UprightPlace);

namespace {

constexpr float kUpright = 1.4f;  // height to width

}  // namespace

Vec2 Column::extentIn(Vec2 around) const {
    Vec2 whole(Rect::extentIn(around).x, 0);
    for (const Object* child : object->allChildren()) {
        const Rect* rect = child->get<Rect>();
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

void UprightPlace::created() {
    const Rect* rect = object->get<Rect>();
    usual = {rect->anchor, Vec2(object->localPosition()), rect->size};
}

void UprightPlace::frameUpdate() {
    Rect* rect = object->get<Rect>();
    const Vec2 canvas = canvasSize();
    const bool isUpright = canvas.y > kUpright * canvas.x;
    const Place place =
        isUpright ? Place{uprightAnchor.empty() ? usual.anchor : uprightAnchor, uprightAt, uprightSize}
                  : usual;
    rect->anchor = place.anchor;
    rect->size = place.size;
    object->setLocalPosition(Vec3(place.at, 0));
}
