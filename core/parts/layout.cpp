/*
 * Notes what each detail but the root hangs on and how it lies there, then puts them all back on
 * request.
 */
#include "core/parts/layout.h"

#include "core/parts/root_detail.h"
#include "engine/scene/scene.h"

void Layout::remember(const Scene& scene) {
    parts.clear();
    for (const auto& thing : scene.objects()) {
        // The frame knows how it lies with what is on it.
        if (!thing->get<DetailController>() || thing->get<RootDetail>()) continue;
        parts.push_back({thing.get(), thing->parent(), thing->localPosition(), thing->localEuler()});
    }
}

void Layout::restore() const {
    for (const Lying& lying : parts) {
        // Place and angles are relative to the carrier, so that has to come first.
        lying.part->setParent(lying.carrier);
        lying.part->setLocalPosition(lying.place);
        lying.part->setLocalEuler(lying.angles);
    }
}
