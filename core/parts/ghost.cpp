#include "core/parts/ghost.h"

#include "engine/scene/object.h"

void Ghost::followLook() {
    for (const auto& [trimming, copy] : trimmings) {
        copy->setActive(trimming->activeSelf());
        copy->setLocalPosition(trimming->localPosition());
        copy->setLocalRotation(trimming->localRotation());
        copy->setLocalScale(trimming->localScale());
    }
}
