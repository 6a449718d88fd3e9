/*
 * Enlarges the table's room when the weapon needs more than the usual width and depth, and picks
 * the sound of a part that falls on it. On creation it measures the frame as it lies and turned
 * over, derives one factor for the sides and the far end and another for the near end, and applies
 * both to its own object and to what is listed in `growing`. The sound follows the density that
 * shows the most surface; the mass decides only when that is neither wood nor plastic.
 */
#include "core/parts/table_room.h"

#include <algorithm>
#include <map>

#include "core/parts/root_detail.h"
#include "engine/scene/collider.h"
#include "engine/scene/model_view.h"
#include "engine/scene/scene.h"

COMPONENT(TableRoom);

namespace {

constexpr float kBeside = 0.05f;

// How much larger the room is than most weapons need it. Towards the user it grows only for what lies there.
struct Growth {
    float all = 1;
    float towardsUs = 1;

    // Scales about the world's origin and leaves heights alone. Positive z is the far side.
    Vec3 of(Vec3 place) const { return {place.x * all, place.y, place.z * (place.z > 0 ? all : towardsUs)}; }
};

// It has to hold the weapon and its parts as they lie, and turned over.
Growth growthFor(const RootDetail& frame, Vec3 middle, Vec2 enough) {
    const Box box = solidBounds(*frame.object);
    const Quat back = glm::inverse(fromEuler(frame.fromAngle));
    // The turn between the two angles is given in the object's own axes. Between its rotation and
    // the inverse of it, the turn is in the world's axes and fits the corners below.
    const Quat over =
        frame.object->rotation() * back * fromEuler(frame.toAngle) * glm::inverse(frame.object->rotation());
    const Vec3 pivot = frame.object->position();
    const Vec2 half = enough / 2.0f;
    float aside = 1;
    float away = 1;
    float nearest = half.y;
    for (const Vec3 corner : {box.min, box.max}) {
        for (const Vec3 place : {corner, pivot + over * (corner - pivot)}) {
            const Vec3 from = place - middle;
            aside = std::max(aside, (std::abs(from.x) + kBeside) / half.x);
            away = std::max(away, (from.z + kBeside) / half.y);
            nearest = std::min(nearest, from.z);
        }
    }
    // Both factors are at least 1, and the near one is never the larger. With half a depth of 0.5
    // and a corner 0.7 towards the user it is (0.05 + 0.7) / 0.5 = 1.5, and then `all` is at least
    // 1.5 too.
    const float near = std::max(aside, (kBeside - nearest) / half.y);
    return {std::max(away, near), near};
}

void grow(Object& thing, const Growth& growth) {
    // Read before the object moves, because the new boxes are the old bounds grown.
    std::vector<Box> boxes;
    for (int i = 0; const auto* collider = thing.get<Collider>(i); ++i)
        boxes.push_back(collider->bounds());
    thing.setPosition(growth.of(thing.position()));
    thing.setLocalScale(thing.localScale() * Vec3(growth.all, 1, growth.all));
    for (size_t i = 0; i < boxes.size(); ++i) {
        const Box grown{growth.of(boxes[i].min), growth.of(boxes[i].max)};
        thing.get<Collider>(static_cast<int>(i))->makeBox(grown.centre() - thing.position(), grown.size());
    }
}

float surfaceOf(const Mesh& mesh) {
    float twice = 0;
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        const Vec3 corner = mesh.vertices[mesh.indices[i]].position;
        // The length of the cross product is twice the triangle's area.
        twice += glm::length(glm::cross(mesh.vertices[mesh.indices[i + 1]].position - corner,
                                        mesh.vertices[mesh.indices[i + 2]].position - corner));
    }
    return twice / 2;
}

// How much surface of each density the object shows, with what is drawn on it and does nothing.
void addSurfaces(const Object& object, std::map<float, float>& surfaces) {
    constexpr float kSteel = 7.8f;
    const auto* view = object.get<ModelView>();
    if (view && view->model) {
        for (const ModelPiece& piece : view->model->pieces)
            surfaces[piece.material->value("_Density", Vec4(kSteel)).x] += surfaceOf(piece.mesh);
    }
    for (const Object* child : object.allChildren()) {
        // A child with a controller is a part of its own, so neither it nor what hangs on it
        // counts.
        if (!child->get<DetailController>()) addSurfaces(*child, surfaces);
    }
}

}  // namespace

const Clip* TableRoom::soundOfFall(const Object& part, float mass) const {
    constexpr float kWood = 1;
    constexpr float kPlastic = 2;
    std::map<float, float> surfaces;
    addSurfaces(part, surfaces);
    // On a tie the lower density wins, as the map is sorted and the first maximum is kept. Without
    // any surface the mass decides.
    const auto most = std::ranges::max_element(surfaces, {}, &std::pair<const float, float>::second);
    if (most != surfaces.end() && most->first < kWood) return soundWoodenFall;
    if (most != surfaces.end() && most->first < kPlastic) return soundPlasticFall;
    return mass <= lightUpTo ? soundLightFall : mass <= mediumUpTo ? soundMediumFall : soundHeavyFall;
}

void TableRoom::created() {
    const auto* frame = object->scene().findOne<RootDetail>();
    if (!frame || solidBounds(*frame->object).isEmpty()) return;
    const Growth growth = growthFor(*frame, object->get<Collider>()->bounds().centre(), enoughFor);
    if (growth.all <= 1) return;
    grow(*object, growth);
    for (Object* thing : growing)
        grow(*thing, growth);
}
