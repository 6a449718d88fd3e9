#include "engine/scene/footprint.h"

#include <algorithm>

#include <btBulletCollisionCommon.h>

#include "engine/scene/bullet.h"
#include "engine/scene/collider.h"
#include "engine/scene/rigid_body.h"

namespace {

constexpr float kSearchStep = 0.04f;
constexpr int kRings = 90;

}  // namespace

Box ownBounds(const Object& object) {
    Box box;
    for (int i = 0; const auto* collider = object.get<Collider>(i); ++i) {
        if (collider->shape() && Layer::isSolid(object.layer())) box.add(collider->bounds());
    }
    for (const Object* child : object.allChildren()) {
        if (!child->get<RigidBody>()) box.add(ownBounds(*child));
    }
    return box;
}

Box snugBounds(const Object& object) {
    Box box;
    for (int i = 0; const auto* collider = object.get<Collider>(i); ++i) {
        if (collider->shape() && Layer::isSolid(object.layer())) box.add(collider->snugBounds());
    }
    for (const Object* child : object.allChildren())
        box.add(snugBounds(*child));
    return box;
}

bool standsOnEnd(const Object& object) {
    constexpr float kSlender = 2;
    const Box box = ownBounds(object);
    return !box.isEmpty() && box.size().y > kSlender * std::max(box.size().x, box.size().z);
}

Vec2 Footprint::direction(size_t index) {
    static const auto all = [] {
        std::array<Vec2, kDirections> directions;
        for (size_t i = 0; i < kDirections; ++i) {
            const float angle = glm::radians(360.0f) * static_cast<float>(i) / kDirections;
            directions[i] = {std::cos(angle), std::sin(angle)};
        }
        return directions;
    }();
    return all[index];
}

Footprint::Footprint(const Object& object, const std::function<bool(const Object&)>& isOther) {
    whole.fill(-1e30f);
    add(object, isOther);
    for (const Piece& piece : pieces) {
        for (size_t i = 0; i < kDirections; ++i)
            whole[i] = std::max(whole[i], piece[i]);
    }
}

void Footprint::add(const Object& object, const std::function<bool(const Object&)>& isOther) {
    for (const auto& component : object.components()) {
        const auto* collider = dynamic_cast<const Collider*>(component.get());
        if (!collider || !collider->shape() || !Layer::isSolid(object.layer())) continue;
        const auto& shape = static_cast<const btConvexShape&>(*collider->shape());
        const btTransform place = collider->place();
        Piece piece;
        for (size_t i = 0; i < kDirections; ++i) {
            const btVector3 way(direction(i).x, 0, direction(i).y);
            piece[i] = way.dot(place * shape.localGetSupportingVertex(way * place.getBasis()));
        }
        pieces.push_back(piece);
    }
    for (const Object* child : object.allChildren()) {
        if (!isOther || !isOther(*child)) add(*child, isOther);
    }
}

float Footprint::reach(size_t direction) const {
    return whole[direction];
}

float Footprint::gapTo(const Footprint& other, Vec2 moved) const {
    std::array<float, kDirections> shift;
    for (size_t i = 0; i < kDirections; ++i)
        shift[i] = glm::dot(moved, direction(i));
    const auto between = [&](const Piece& mine, const Piece& its) {
        float widest = -1e30f;
        for (size_t i = 0; i < kDirections; ++i)
            widest = std::max(widest, -its[(i + kDirections / 2) % kDirections] - mine[i] - shift[i]);
        return widest;
    };
    // Most things lie far from one another.
    if (const float rough = between(whole, other.whole); rough > 0 || isEmpty() || other.isEmpty())
        return rough;
    float least = 1e30f;
    for (const Piece& mine : pieces) {
        for (const Piece& its : other.pieces)
            least = std::min(least, between(mine, its));
    }
    return least;
}

bool Footprint::isAround(const Footprint& other, Vec2 moved) const {
    constexpr float kStep = 0.04f;
    constexpr float kNarrow = 0.6f;
    if (other.gapTo(*this, moved) < 0) return false;
    for (size_t i = 0; i < kDirections; ++i) {
        float way = kStep;
        while (way < kNarrow && other.gapTo(*this, moved + direction(i) * way) >= 0)
            way += kStep;
        if (way >= kNarrow) return false;
    }
    return true;
}

Vec2 wayToFreePlace(const Footprint& thing, const std::vector<Footprint>& others, Vec2 low, Vec2 high,
                    float gap) {
    const Vec2 size = thing.high() - thing.low();
    const Vec2 middle = thing.middle();
    const Vec2 room = glm::max((high - low - size) / 2.0f, Vec2(0));
    const Vec2 centre = (low + high) / 2.0f;
    const Vec2 inside = glm::clamp(middle, centre - room, centre + room) - middle;
    Vec2 best = inside;
    float widest = -1e30f;
    const auto isFree = [&](Vec2 way) {
        float least = gap;
        for (const Footprint& other : others) {
            least = std::min(least, thing.gapTo(other, way));
            if (least <= widest) return false;
        }
        best = way;
        widest = least;
        return least == gap;
    };
    if (isFree(inside)) return inside;
    for (int ring = 1; ring <= kRings; ++ring) {
        const int count = 6 * ring;
        for (int i = 0; i < count; ++i) {
            const float angle = glm::radians(360.0f) * static_cast<float>(i) / static_cast<float>(count);
            const Vec2 way =
                inside + Vec2(std::cos(angle), std::sin(angle)) * (kSearchStep * static_cast<float>(ring));
            const Vec2 there = glm::abs(middle + way - centre);
            if (there.x <= room.x && there.y <= room.y && isFree(way)) return way;
        }
    }
    return best;
}
