#include "core/mechanisms/followers/coil.h"

#include <cmath>
#include <map>

#include "engine/scene/scene.h"

COMPONENT(Coil);

namespace {

// Stretched by that much, the spring is to have as thick a wire as it was drawn with.
const Model* withThinWire(const Model& drawn, float stretch) {
    constexpr float kFiner = 1.2f;  // from one to the next
    constexpr size_t kAcross = 4;   // so many points further lies the other side of the wire
    static std::map<std::pair<const Model*, int>, Model> all;  // models stay for the whole process
    const int step = static_cast<int>(std::log(std::max(stretch, 1.0f)) / std::log(kFiner));
    if (step == 0) return &drawn;
    const auto [found, isNew] = all.try_emplace({&drawn, step}, drawn);
    if (!isNew) return &found->second;
    const float thinning = std::pow(kFiner, static_cast<float>(step));
    for (ModelPiece& piece : found->second.pieces) {
        std::vector<Vertex>& wire = piece.mesh.vertices;
        const Vec3 across = wire[0].position - wire[kAcross].position;
        const float radius = glm::dot(across, wire[0].normal) / 2;
        if (radius < 0.49f * glm::length(across)) continue;  // it is a cable
        for (Vertex& point : wire) {
            point.position.z -= point.normal.z * radius * (1 - 1 / thinning);
            point.normal = normalised(point.normal * Vec3(1, 1, thinning));
        }
    }
    return &found->second;
}

}  // namespace

void Coil::created() {
    const auto* view = object->get<ModelView>();
    if (!view || !view->model) return;
    drawn = view->model;
    Box bounds;
    for (const ModelPiece& piece : drawn->pieces)
        bounds.add(piece.mesh.bounds());
    drawnLength = bounds.max.z;
}

void Coil::check(const Complaint& report) {
    if (drawnLength <= 0) report("it needs a 'shape' that leads forward from its place");
}

void Coil::sceneStart() {
    object->scene().updateLast(*this);
}

void Coil::lateUpdate() {
    if (start) object->setPosition(start->position());
    stretch(*object, end->position());
}

void Coil::stretch(Object& copy, Vec3 to) const {
    const Vec3 way = to - copy.position();
    const float stretched = glm::length(way) / drawnLength;
    copy.setRotation(lookAlong(way, copy.parent()->up()));
    copy.setLocalScale({1, 1, stretched});
    copy.get<ModelView>()->model = withThinWire(*drawn, stretched);
}
