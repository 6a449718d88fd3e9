#include "core/parts/detail_intersect_ctrl.h"

#include <algorithm>

#include "core/parts/detail_controller.h"

COMPONENT(DetailIntersectCtrl);

void DetailIntersectCtrl::sceneStart() {
    view = object->get<ModelView>();
    view->material = matSwap = matSolid;
}

void DetailIntersectCtrl::onTriggerEnter(Collider& guest) {
    const auto* part = guest.object->get<DetailController>();
    if (guest.isTrigger || !part || !part->touchedDown) return;
    if (collidesCounter == 0) matSwap = view->material;
    ++collidesCounter;
    canTriggerExit = true;
    view->material = matTransparent;
}

// Parts that have x-ray looks are given theirs anew in every step.
void DetailIntersectCtrl::frameUpdate() {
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
