#include "core/mechanisms/followers/coil.h"

#include <algorithm>

#include "engine/scene/model_view.h"

COMPONENT(Coil);

void Coil::created() {
    const auto* view = object->get<ModelView>();
    if (!view || !view->model) return;
    Box drawn;
    for (const ModelPiece& piece : view->model->pieces)
        drawn.add(piece.mesh.bounds());
    drawnLength = drawn.max.z;
}

void Coil::check(const Complaint& report) {
    if (drawnLength <= 0) report("it needs a 'shape' that leads forward from its place");
}

void Coil::lateUpdate() {
    const Vec3 way = end->position() - object->position();
    object->setRotation(lookAlong(way, object->parent()->up()));
    object->setLocalScale({1, 1, glm::length(way) / drawnLength});
}
