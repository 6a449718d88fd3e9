#include "core/mechanisms/followers/coil.h"

#include <algorithm>

#include "engine/scene/model_view.h"

COMPONENT(Coil);

void Coil::created() {
    Box drawn;
    for (const ModelPiece& piece : object->get<ModelView>()->model->pieces)
        drawn.add(piece.mesh.bounds());
    drawnLength = drawn.max.z;
}

void Coil::lateUpdate() {
    const Vec3 way = end->position() - object->position();
    object->setRotation(lookAlong(way, object->parent()->up()));
    object->setLocalScale({1, 1, glm::length(way) / drawnLength});
}
