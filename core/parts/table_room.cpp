#include "core/parts/table_room.h"

#include <algorithm>

#include "core/parts/root_detail.h"
#include "engine/scene/collider.h"
#include "engine/scene/scene.h"

COMPONENT(TableRoom);

namespace {

constexpr float kBeside = 0.05f;

// How far from the middle the weapon and its parts reach, as they lie and turned over.
Vec3 reachOf(const RootDetail& frame, Vec3 middle) {
    const Box box = solidBounds(*frame.object);
    const Quat back = glm::inverse(fromEuler(frame.fromAngle));
    const Quat over =
        frame.object->rotation() * back * fromEuler(frame.toAngle) * glm::inverse(frame.object->rotation());
    Vec3 reach(0);
    for (const Vec3 corner : {box.min, box.max}) {
        const Vec3 pivot = frame.object->position();
        reach = glm::max(reach, glm::abs(corner - middle));
        reach = glm::max(reach, glm::abs(pivot + over * (corner - pivot) - middle));
    }
    return reach;
}

void grow(Object& thing, Vec3 factor) {
    std::vector<Box> boxes;
    for (int i = 0; const auto* collider = thing.get<Collider>(i); ++i)
        boxes.push_back(collider->bounds());
    thing.setPosition(thing.position() * factor);
    thing.setLocalScale(thing.localScale() * factor);
    for (size_t i = 0; i < boxes.size(); ++i) {
        thing.get<Collider>(static_cast<int>(i))
            ->makeBox(boxes[i].centre() * factor - thing.position(), boxes[i].size() * factor);
    }
}

}  // namespace

const Clip* TableRoom::soundOfFall(float mass) const {
    return mass <= lightUpTo ? soundLightFall : mass <= mediumUpTo ? soundMediumFall : soundHeavyFall;
}

void TableRoom::created() {
    const auto* frame = object->scene().findOne<RootDetail>();
    const Box room = object->get<Collider>()->bounds();
    if (!frame || solidBounds(*frame->object).isEmpty()) return;
    const Vec3 share = (reachOf(*frame, room.centre()) + kBeside) / (room.size() / 2.0f);
    const float factor = std::max(share.x, share.z);
    if (factor <= 1) return;
    grow(*object, {factor, 1, factor});
    for (Object* thing : growing)
        grow(*thing, {factor, 1, factor});
}
