#include "core/parts/ghost.h"

#include "engine/scene/model_view.h"
#include "engine/scene/object.h"

void Ghost::followLook() {
    // A cartridge that lies there anew may have been a case when the ghost was made.
    if (const auto* view = of->get<ModelView>()) object->get<ModelView>()->model = view->model;
    for (const auto& [trimming, copy] : trimmings) {
        copy->setActive(trimming->activeSelf());
        copy->setLocalPosition(trimming->localPosition());
        copy->setLocalRotation(trimming->localRotation());
        copy->setLocalScale(trimming->localScale());
    }
}
