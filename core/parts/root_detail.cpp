#include "core/parts/root_detail.h"

#include <algorithm>

#include "engine/scene/scene.h"

COMPONENT(RootDetail);

namespace {

constexpr float kAboveTable = 0.01f;

// What lay loose beside the frame has gone round with it. It may now be under the table, or out of reach.
void layOnTable(Object& part) {
    const auto* rigid = part.get<RigidBody>();
    const auto* detail = part.get<DetailController>();
    if (!rigid || rigid->isKinematic() || !detail || !detail->moveBoundsObj) return;
    const auto* area = detail->moveBoundsObj->get<Collider>();
    const Box box = solidBounds(part);
    if (!area || box.isEmpty()) return;
    const Box reach = area->bounds();
    const Vec3 middle =
        glm::clamp(box.centre(), reach.min + box.size() / 2.0f, reach.max - box.size() / 2.0f);
    Vec3 way = middle - box.centre();
    way.y = std::max(0.0f, kAboveTable - box.min.y);
    part.setPosition(part.position() + way);
}

}  // namespace

void RootDetail::Flip() {
    turnTo(!isFlipped);
}

void RootDetail::turnTo(bool flipped) {
    isFlipped = flipped;
    object->setLocalEuler(flipped ? toAngle : fromAngle);
    for (Object* child : object->allChildren())
        layOnTable(*child);
}
