/*
 * Measures the solid colliders of an object and finds room for it among others. A Footprint keeps,
 * for each convex collider, how far it reaches in 16 directions over the table, and the furthest
 * reach of them all. gapTo compares these reaches for a given move, without touching the objects
 * again. isAround and wayToFreePlace are searches that try many moves with it. A footprint holds
 * the places at the time it was made, so it has to be made anew once the object moves.
 */
#include "engine/scene/footprint.h"

#include <algorithm>

#include <btBulletCollisionCommon.h>

#include "engine/scene/bullet.h"
#include "engine/scene/collider.h"
#include "engine/scene/rigid_body.h"

namespace {

// The search goes out to 90 * 0.04 = 3.6 from where it starts.
constexpr float kSearchStep = 0.04f;
constexpr int kRings = 90;

}  // namespace

Box ownBounds(const Object& object) {
    Box box;
    for (int i = 0; const auto* collider = object.get<Collider>(i); ++i) {
        if (collider->shape() && Layer::isSolid(object.layer())) box.add(collider->bounds());
    }
    for (const Object* child : object.allChildren()) {
        // A child with a body of its own is left out along with all below it.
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
    // 0.1 wide and 0.25 high stands on end, 0.1 wide and 0.2 high doesn't.
    return !box.isEmpty() && box.size().y > kSlender * std::max(box.size().x, box.size().z);
}

Vec2 Footprint::direction(size_t index) {
    static const auto all = [] {
        std::array<Vec2, kDirections> directions;
        for (size_t i = 0; i < kDirections; ++i) {
            // Steps of 22.5 degrees, from +x towards +z. The indices of the four sides in the
            // header and the half turn in gapBetween depend on this order.
            const float angle = glm::radians(360.0f) * static_cast<float>(i) / kDirections;
            directions[i] = {std::cos(angle), std::sin(angle)};
        }
        return directions;
    }();
    return all[index];
}

Footprint::Footprint(const Object& object, const std::function<bool(const Object&)>& isOther) {
    whole.fill(four(-1e30f));
    add(object, isOther);
    for (const Piece& piece : pieces) {
        for (size_t i = 0; i < piece.size(); ++i)
            whole[i] = most(whole[i], piece[i]);
    }
}

void Footprint::add(const Object& object, const std::function<bool(const Object&)>& isOther) {
    for (int which = 0; const auto* collider = object.get<Collider>(which); ++which) {
        if (!collider->shape() || !Layer::isSolid(object.layer())) continue;
        const auto& shape = static_cast<const btConvexShape&>(*collider->shape());
        const btTransform place = collider->place();
        Piece piece;
        for (size_t i = 0; i < kDirections; ++i) {
            const btVector3 way(direction(i).x, 0, direction(i).y);
            // A vector times the basis turns the direction into the collider's own axes, where the
            // shape finds its furthest point. `place` brings that point back into the world.
            piece[i / 4][i % 4] = way.dot(place * shape.localGetSupportingVertex(way * place.getBasis()));
        }
        pieces.push_back(piece);
    }
    for (const Object* child : object.allChildren()) {
        if (!isOther || !isOther(*child)) add(*child, isOther);
    }
}

float Footprint::gapBetween(const Piece& mine, const Piece& its, const Piece& shift) {
    Four widest = four(-1e30f);
    for (size_t i = 0; i < mine.size(); ++i) {
        // Two blocks of four further on is eight directions, the half turn. For boxes 1 wide at x
        // = 0 and x = 2, the right reach is 0.5 and the opposite one -1.5, so the gap is 1.5 - 0.5
        // = 1.
        const Four& opposite = its[(i + its.size() / 2) % its.size()];
        widest = most(widest, -opposite - mine[i] - shift[i]);
    }
    return std::max({widest[0], widest[1], widest[2], widest[3]});
}

float Footprint::gapTo(const Footprint& other, Vec2 moved) const {
    Piece shift;
    for (size_t i = 0; i < kDirections; ++i)
        shift[i / 4][i % 4] = glm::dot(moved, direction(i));
    // Most things lie far from one another.
    const float rough = gapBetween(whole, other.whole, shift);
    // The outline of the whole holds every piece, so a gap here is one for all pairs. An overlap
    // proves nothing yet: a pin may lie free in the middle of a ring.
    if (rough > 0 || isEmpty() || other.isEmpty()) return rough;
    float nearest = 1e30f;
    for (const Piece& mine : pieces) {
        for (const Piece& its : other.pieces)
            nearest = std::min(nearest, gapBetween(mine, its, shift));
    }
    return nearest;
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
                    float gap, const std::function<bool(Vec2)>& suits) {
    const Vec2 size = thing.high() - thing.low();
    const Vec2 middle = thing.middle();
    // How far the middle may go to either side. A thing larger than the limits gets 0 and is
    // centred.
    const Vec2 room = glm::max((high - low - size) / 2.0f, Vec2(0));
    const Vec2 centre = (low + high) / 2.0f;
    const Vec2 inside = glm::clamp(middle, centre - room, centre + room) - middle;
    Vec2 best = inside;
    float widest = -1e30f;
    const auto isFree = [&](Vec2 way) {
        if (suits && !suits(way)) return false;
        float least = gap;
        for (const Footprint& other : others) {
            least = std::min(least, thing.gapTo(other, way));
            // No better than the best so far, so the rest needn't be measured. On a tie the
            // earlier, nearer way stays.
            if (least <= widest) return false;
        }
        best = way;
        widest = least;
        // `least` began as `gap` and only goes down, so it is equal just when no other thing is
        // nearer than that.
        return least == gap;
    };
    if (isFree(inside)) return inside;
    for (int ring = 1; ring <= kRings; ++ring) {
        // Six more ways on each ring keep neighbours about 0.042 apart, close to the step between
        // rings.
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
