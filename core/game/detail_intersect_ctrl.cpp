/*
 * Gives the shown part a see-through material while carried parts touch a trigger zone built
 * around its colliders. Trigger events keep the list of those parts, and lateUpdate() drops the
 * ones that are let go inside. Both end in showLook(), which swaps materials by that list.
 */
#include "core/game/detail_intersect_ctrl.h"

#include <utility>

#include "core/parts/detail_controller.h"
#include "engine/scene/collider.h"

COMPONENT(DetailIntersectCtrl);

void DetailIntersectCtrl::sceneStart() {
    view = shown->get<ModelView>();
    view->material = matSwap = matSolid;
    makeZone();
}

// A finger carries parts clear of the weapon: the zone reaches up to them, whichever side is up.
void DetailIntersectCtrl::makeZone() {
    constexpr Vec3 kReach{0, 0.5f, 0};
    object->setLayer(Layer::zone);
    // The inverse turn cancels this object's own, so the reach points up and down in the world: a
    // box 1 high gets a zone 2 high.
    const Quat toOwn = glm::inverse(object->rotation());
    for (int i = 0; const auto* shape = shown->get<Collider>(i); ++i) {
        const Box box = shape->bounds();
        auto* zone = object->add<Collider>();
        zone->makeBox(toOwn * (box.centre() - object->position()), box.size() + 2.0f * kReach, toOwn);
        zone->isTrigger = true;
    }
}

void DetailIntersectCtrl::onTriggerEnter(Collider& guest) {
    const auto* part = guest.object->get<DetailController>();
    if (guest.isTrigger || !part || !part->touchedDown || !when()) return;
    passing.push_back(&guest);
    showLook();
}

void DetailIntersectCtrl::onTriggerExit(Collider& guest) {
    std::erase(passing, &guest);
    showLook();
}

void DetailIntersectCtrl::lateUpdate() {
    std::erase_if(passing,
                  [](const Collider* guest) { return !guest->object->get<DetailController>()->touchedDown; });
    showLook();
}

// Parts that have x-ray looks are given theirs anew in every step.
void DetailIntersectCtrl::showLook() {
    const bool wasClear = std::exchange(isClear, !passing.empty());
    // A look that others have set meanwhile is saved as well, so the latest one comes back; while
    // matTransparent is still on, nothing is saved over it.
    if (isClear && (!wasClear || view->material != matTransparent)) {
        matSwap = std::exchange(view->material, matTransparent);
    } else if (wasClear && !isClear) {
        view->material = matSwap;
    }
}
