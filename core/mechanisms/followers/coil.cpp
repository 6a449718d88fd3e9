#include "core/mechanisms/followers/coil.h"

#include <cmath>
#include <map>
#include <tuple>

#include "engine/scene/scene.h"

COMPONENT(Coil);

namespace {

// Stretched by that much, the spring is to have as thick a wire as it was drawn with, and to end where it
// did.
void thin(std::vector<Vertex>& wire, float length, float stretch) {
    constexpr size_t kAcross = 4;  // so many points further lies the other side of the wire
    const Vec3 across = wire[0].position - wire[kAcross].position;
    const float radius = glm::dot(across, wire[0].normal) / 2;
    if (radius < 0.49f * glm::length(across)) return;  // it is a cable
    const float thinner = radius / stretch;
    const float spread = (length - 2 * thinner) / (length - 2 * radius);
    for (Vertex& point : wire) {
        const float middle = point.position.z - point.normal.z * radius;
        point.position.z = thinner + (middle - radius) * spread + point.normal.z * thinner;
        point.normal = normalised(point.normal * Vec3(1, 1, stretch));
    }
}

// Lead its middle aside, and let the turns lean along.
void bow(std::vector<Vertex>& wire, float length, float stretch, float bend) {
    const float aside = bend * stretch * stretch * length;
    for (Vertex& point : wire) {
        const float way = point.position.z / length;
        const float lean = aside * 4 * (1 - 2 * way) / (length * stretch);
        point.position.z -= point.position.x * lean / stretch;
        point.position.x += aside * 4 * way * (1 - way);
    }
}

// What the spring looks like when it is stretched by that much.
const Model* asStretched(const Model& drawn, float length, float stretch, float bend) {
    const float finer = bend == 0 ? 1.2f : 1.05f;                      // from one to the next
    static std::map<std::tuple<const Model*, int, float>, Model> all;  // models stay for the whole process
    const int step = static_cast<int>(std::log(std::max(stretch, 1.0f)) / std::log(finer));
    if (step == 0) return &drawn;
    const auto [found, isNew] = all.try_emplace({&drawn, step, bend}, drawn);
    if (!isNew) return &found->second;
    const float stretched = std::pow(finer, static_cast<float>(step));
    for (ModelPiece& piece : found->second.pieces) {
        thin(piece.mesh.vertices, length, stretched);
        if (bend != 0) bow(piece.mesh.vertices, length, stretched, bend);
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
    facing = object->localRotation();
    object->scene().updateLast(*this);
}

void Coil::lateUpdate() {
    if (start) object->setPosition(start->position());
    stretch(*object, end->position());
}

void Coil::stretch(Object& copy, Vec3 to) const {
    constexpr float kFlat = 0.3f;  // of the length that is drawn
    constexpr float kLeast = 0.05f;
    Vec3 way = to - copy.position();
    // Pressed flat it lies as it was drawn: its end is too near to tell a direction, or even beyond.
    if (const float length = glm::length(way) / drawnLength; length < kFlat)
        way = copy.parent()->rotation() * facing * kForward * std::max(length, kLeast) * drawnLength;
    const float stretched = glm::length(way) / drawnLength;
    copy.setRotation(lookAlong(way, copy.parent()->up()));
    copy.setLocalScale({1, 1, stretched});
    copy.get<ModelView>()->model = asStretched(*drawn, drawnLength, stretched, bend);
}
