// What things look like, and what of them can be hit.
#pragma once

#include "engine/render/renderer.h"
#include "engine/scene/places.h"

class Shapes {
public:
    Shapes(const SceneFile& sceneFile, const ValueReader& valueReader, Report& mistakes)
        : file(sceneFile), values(valueReader), report(mistakes) {}

    // Give the object what the entry says of its shape and colliders. Those of a part are drawn where it is.
    void shape(Object& object, SceneEntry& entry, const Drawn& drawn, bool isPart) const;
    // A shape by its name, or written out; null when there is none.
    const Model* model(const SceneValue& value) const;

private:
    void addColliders(Object& object, const SceneValue& list, const Drawn& drawn) const;

    const SceneFile& file;
    const ValueReader& values;
    Report& report;
};
