#include "core/game/layout.h"

#include "core/parts/root_detail.h"
#include "engine/scene/scene.h"

void Layout::remember(const Scene& scene) {
    parts.clear();
    for (const auto& thing : scene.objects()) {
        if (!thing->get<DetailController>()) continue;
        // The frame knows how it lies with what is on it. What it is on itself may be turned by a shot.
        Object* lying = thing->get<RootDetail>() ? thing->parent() : thing.get();
        if (lying) parts.push_back({lying, lying->parent(), lying->localPosition(), lying->localEuler()});
    }
}

void Layout::restore() const {
    for (const Lying& lying : parts) {
        lying.part->setParent(lying.carrier);
        lying.part->setLocalPosition(lying.place);
        lying.part->setLocalEuler(lying.angles);
    }
}
