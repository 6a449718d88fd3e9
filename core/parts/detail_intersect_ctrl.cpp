#include "core/parts/detail_intersect_ctrl.h"

#include <algorithm>

#include "core/parts/detail_controller.h"
#include "engine/scene/collider.h"

COMPONENT(DetailIntersectCtrl);

namespace {

void makeZone(Object& object) {
    std::vector<const Collider*> shapes;
    for (int i = 0; const auto* collider = object.get<Collider>(i); ++i) {
        if (collider->isTrigger) return;
        shapes.push_back(collider);
    }
    for (const Collider* shape : shapes) {
        auto* zone = object.add<Collider>();
        zone->takeFrom(*shape);
        zone->isTrigger = true;
    }
}

}  // namespace

void DetailIntersectCtrl::sceneStart() {
    makeZone(*object);
    view = object->get<ModelView>();
    view->material = matSwap = matSolid;
}

void DetailIntersectCtrl::onTriggerEnter(Collider& guest) {
    const auto* part = guest.object->get<DetailController>();
    if (guest.isTrigger || !part || !part->touchedDown || !when()) return;
    if (collidesCounter == 0) matSwap = view->material;
    ++collidesCounter;
    canTriggerExit = true;
    view->material = matTransparent;
}

// Parts that have x-ray looks are given theirs anew in every step.
void DetailIntersectCtrl::lateUpdate() {
    if (!canTriggerExit || view->material == matTransparent) return;
    matSwap = view->material;
    view->material = matTransparent;
}

void DetailIntersectCtrl::onTriggerExit(Collider&) {
    collidesCounter = std::max(0, collidesCounter - 1);
    if (collidesCounter > 0 || !canTriggerExit) return;
    view->material = matSwap;
    canTriggerExit = false;
}
