/*
 * Tells how a part lies that is off the weapon, and finds it a place on the table where it is free
 * and can be seen. Places are compared as footprints, and the answer is mostly a shift over the
 * table, where zero means that it stays. wayToLie() for a part adds its own wishes to the search
 * that wayToLie() for any object makes among thingsBeside(), then has isPlainToSee() judge the
 * result. Those functions only answer; lowerOntoCarton() and layOnTable() are the ones here that
 * move parts.
 */
#include "core/parts/loose_parts.h"

#include <algorithm>

#include "core/parts/hand.h"
#include "core/parts/legs.h"
#include "core/parts/litter.h"
#include "core/parts/root_detail.h"
#include "core/parts/table_view.h"
#include "core/parts/workbench.h"
#include "engine/scene/camera.h"
#include "engine/scene/footprint.h"
#include "engine/scene/scene.h"
#include "engine/scene/sight.h"

namespace {

// Used both ways: what doesn't rise above this height is no obstacle, and layOnTable() puts the
// lowest point of a part at it.
constexpr float kAboveTable = 0.01f;
constexpr float kGap = 0.02f;
constexpr float kBeyondRoom = 0.15f;  // there is the rim

// moveBoundsObj and its collider must exist. wayToLie() and liesLoose() check that themselves;
// before isLost() and layOnTable() it is up to the caller.
Box roomOf(const DetailController& part) {
    return part.moveBoundsObj->get<Collider>()->bounds();
}

// What else stands on the table. Cases that lie about after shots give way, and what glides goes elsewhere.
std::vector<Footprint> thingsBeside(const std::vector<const Object*>& those) {
    // those must not be empty, as the scene is taken from its first entry.
    std::vector<Footprint> things;
    const auto* game = those.front()->scene().findOne<Workbench>();
    const auto isAlone = [](const Object&) { return true; };
    for (const auto& thing : those.front()->scene().objects()) {
        if (!thing->get<Collider>() || !thing->isActive() || !Layer::isSolid(thing->layer())) continue;
        // The collider may sit on a child, so the nearest body upwards decides whose it is. What
        // has none above it is fixed and remains an obstacle.
        const Object* carrier = thing.get();
        while (carrier && !carrier->get<RigidBody>())
            carrier = carrier->parent();
        const auto* part = carrier ? carrier->get<DetailController>() : nullptr;
        const auto* litter = carrier ? carrier->get<Litter>() : nullptr;
        const bool isCase = litter && litter->isLitter() && game->isFiringGame();
        // A kinematic body is held or glides, so its present place means nothing. The root detail
        // is excepted: it stays in the way even when it is kinematic.
        const bool isInTheAir =
            carrier && part != game->rootDetail && carrier->get<RigidBody>()->isKinematic();
        const bool givesWay = isCase || isInTheAir || std::ranges::count(those, carrier) > 0;
        if (carrier && givesWay) continue;
        if (solidBounds(*thing).max.y > kAboveTable) things.emplace_back(*thing, isAlone);
    }
    return things;
}

// Whether the part would be seen if it lay on the table after that way, and not in a ring of the weapon, as a
// trigger guard is one. It isn't moved for that: what lies nearly in balance would roll.
bool isPlainToSee(const DetailController& part, Vec2 shift) {
    constexpr int kCells = 8;
    constexpr float kTouching = 0.01f;
    const float enough = shift == Vec2(0) ? 0.5f : 0.7f;  // it goes only where more of it is seen
    const Object& thing = *part.object;
    const RootDetail* frame = part.game->rootDetail;
    const Camera& eye = *thing.scene().findOne<Camera>();
    const Sight& sight = thing.scene().sight();
    // For a part that stays where it is, this spares the rays if nothing can be in front of it.
    // The test for a ring is then left out as well.
    if (shift == Vec2(0) && !sight.mayBeHidden(thing, eye.object->position())) return true;
    if (frame && frame->footprint().isAround(lyingFootprint(thing), shift)) return false;
    // Besides the shift it brings the lowest point down to the table, at height 0.
    const Vec3 there(shift.x, -snugBounds(thing).min.y, shift.y);
    const Box lying = sight.boundsOf(thing);
    const Box shown = eye.toScreen(Box{lying.min + there, lying.max + there});
    struct Look {
        Ray ray;
        float distance;
    };
    std::vector<Look> looks;  // that meet it there
    for (int cell = 0; cell < kCells * kCells; ++cell) {
        const Vec2 share = (Vec2(cell % kCells, cell / kCells) + 0.5f) / static_cast<float>(kCells);
        const Ray ray = eye.rayThrough(glm::mix(Vec2(shown.min), Vec2(shown.max), share));
        // The part isn't moved for the trial. Each ray is shifted the opposite way instead, which
        // gives the same distance.
        const auto distance = sight.distanceTo(thing, {ray.origin - there, ray.direction});
        // Rays that pass it by are dropped, so the share is taken of its own outline and not of
        // the box around it.
        if (distance) looks.push_back({ray, *distance});
    }
    const float wanted = enough * static_cast<float>(looks.size());
    size_t seen = 0;
    for (size_t i = 0; i < looks.size() && static_cast<float>(seen) < wanted; ++i) {
        // Gives up as soon as the rays that are left can't suffice. If 28 of 40 are wanted and the
        // first 13 are hidden, only 27 remain.
        if (static_cast<float>(seen + looks.size() - i) < wanted) return false;
        // Looks a little less far than the surface, so that something just touching it there
        // doesn't count as being in front.
        seen += !sight.isHidden(looks[i].ray, looks[i].distance - kTouching, thing);
    }
    return static_cast<float>(seen) >= wanted;
}

// On the thing or on what it carries.
bool hasSolid(const Object& thing) {
    // get() is asked for one collider after another until it gives null. One without a shape
    // doesn't count.
    for (int i = 0; const auto* collider = thing.get<Collider>(i); ++i) {
        if (collider->shape() && Layer::isSolid(thing.layer())) return true;
    }
    return std::ranges::any_of(thing.allChildren(), [](const Object* child) { return hasSolid(*child); });
}

// A hand has only lifted it off. Moved by so much over the table it would lie so near to its seat that it
// looks as if it sat there.
bool looksFitted(const DetailController& part, Vec2 shift) {
    constexpr float kNear = 0.35f;
    const Legs& legs = part.way();
    // Once it has been dragged farther than kFarOff, or if it began loose, lying near the seat is
    // no reason to move it.
    if (legs.isEmpty() || legs.all().front().isLoose || part.draggedBy() > kFarOff) return false;
    // The way from the part to its seat. The closer the shift comes to it, the nearer it would
    // lie: with the seat 0.5 away, staying leaves 0.5, but a shift of 0.3 towards it leaves 0.2,
    // which is too near.
    const Vec3 aside = legs.spot(legs.all().front(), 0).position - part.object->position();
    return glm::distance(Vec2(aside.x, aside.z), shift) < kNear;
}

}  // namespace

// Gives a height for the pivot, not for the underside. With the pivot at 1 and the box from 0.9 to
// 1.4, the larger reach of 0.4 counts, plus the gap, above the top of the weapon.
float heightOverWeapon(const DetailController& part) {
    const RootDetail* frame = part.game->rootDetail;
    const Box box = ownBounds(*part.object);
    if (!frame || box.isEmpty()) return 0;
    const float pivot = part.object->position().y;
    return frame->top() + std::max(pivot - box.min.y, box.max.y - pivot) + kGap;  // either side may be down
}

bool isLoose(const DetailController& part) {
    return !part.way().isEmpty() && part.way().current().isLoose;
}

// Here the body decides, while isLoose() goes by the current leg. A part in the hand may be loose
// and yet not lie loose, as its body is kinematic.
bool liesLoose(const DetailController& part) {
    const auto* body = part.object->get<RigidBody>();
    return body && !body->isKinematic() && part.object->isActive() && part.moveBoundsObj &&
           part.moveBoundsObj->get<Collider>() && hasSolid(*part.object);
}

// Begins with the part itself and goes up, so a part that is still fitted to another one lying
// loose counts too.
bool liesApart(const DetailController& part) {
    for (const Object* one = part.object; one; one = one->parent()) {
        const auto* carrier = one->get<DetailController>();
        if (carrier && liesLoose(*carrier)) return true;
    }
    return false;
}

bool isLost(const DetailController& part) {
    const Box room = roomOf(part);
    const auto isOutside = [&](const Box& box) {
        // On each axis this is the gap between box and room, and negative where they overlap. A
        // box from 2.2 to 2.4 beside a room that ends at 2 is 0.2 beyond it, which is more than
        // the rim allows.
        const Vec3 beyond = glm::max(box.min - room.max, room.min - box.max);
        // A thin one may dip into the table for a moment.
        return box.max.y < 0 || std::max(beyond.x, beyond.z) > kBeyondRoom;
    };
    // Both boxes have to be outside: while either one still reaches the room, the part isn't given
    // up.
    return isOutside(solidBounds(*part.object)) && isOutside(snugBounds(*part.object));
}

// The box of cartridges, open on the table.
static bool isCarton(const Object& thing) {
    return thing.tag == Workbench::kShown && thing.get<Collider>();
}

// Only footprints are compared, so the height above the carton plays no part. Touching edges, with
// a gap of 0, aren't enough.
bool isOverCarton(const DetailController& part) {
    const Footprint footprint(*part.object);
    for (const auto& thing : part.object->scene().objects()) {
        if (isCarton(*thing) && thing->isActive() && footprint.gapTo(Footprint(*thing)) < 0) return true;
    }
    return false;
}

Vec3 wayDownAsSeen(const Scene& scene, Vec3 place, float down) {
    constexpr float kLeast = 0.1f;  // what is hardly below the eye, or above it, is not seen
    const Vec3 look = place - scene.findOne<Camera>()->object->position();
    // Follows the line of sight until it has sunk by down, so the thing keeps its place in the
    // picture: a look of (2, -4, 0) and a down of 1 give (0.5, -1, 0). For a nearly level look the
    // factor would grow without bound, so it goes straight down.
    return look.y < -kLeast ? look * (down / -look.y) : -kUp * down;
}

void lowerOntoCarton(const DetailController& part) {
    Object& object = *part.object;
    const Vec3 held = object.position();
    const Box box = solidBounds(object);
    for (const auto& thing : object.scene().objects()) {
        if (!isCarton(*thing) || !thing->isActive()) continue;
        const float down = box.min.y - solidBounds(*thing).max.y;
        // What is level with the carton's top or below it can't be lowered onto it.
        if (down <= 0) continue;
        // Aims at the point where the line of sight through the middle meets the carton's top,
        // which is farther down than the part itself sinks. With the underside at 1, the middle at
        // 1.2 and the top at 0.4, it sinks by 0.6, but the way aside is reckoned for 0.8.
        const Vec3 aside = wayDownAsSeen(object.scene(), box.centre(), down + box.centre().y - box.min.y);
        object.setPosition(held + Vec3(aside.x, -down, aside.z));
        if (isOverCarton(part)) return;
        // It would land beside this carton, so it goes back before the next is tried.
        object.setPosition(held);
    }
}

// A negative apart is for what lies there already: it may overlap others by that much before it
// has to move.
Vec2 wayToLie(const DetailController& part, float apart) {
    constexpr float kClearOfWeapon = 0.3f;
    constexpr float kFarther = 0.1f;
    constexpr float kFarthest = 0.6f;
    if (!part.moveBoundsObj || !part.moveBoundsObj->get<Collider>()) return Vec2(0);
    // What lies there already stays, whatever is laid down beside it, but not where it seems to hang.
    const RootDetail* frame = part.hangsBeside() ? part.game->rootDetail : nullptr;
    const Footprint footprint = frame ? lyingFootprint(*part.object) : Footprint();
    const auto suits = [&](Vec2 shift) {
        const bool looksHung = frame && footprint.gapTo(frame->footprint(), shift) < kClearOfWeapon;
        return !looksHung && (apart < 0 || !looksFitted(part, shift));
    };
    // Kept as the answer in case no place is found where it is plain to see.
    const Vec2 nearest = wayToLie(*part.object, roomOf(part), apart, 0, suits);
    // Asks for a wider gap each round, to get it out from behind what hides it. From -0.05 it goes
    // on to 0.1, 0.2 and so on, below 0.6. The first round reuses nearest.
    for (float gap = apart; gap < kFarthest; gap = std::max(gap, 0.0f) + kFarther) {
        const Vec2 shift = gap == apart ? nearest : wayToLie(*part.object, roomOf(part), gap, 0, suits);
        if (isPlainToSee(part, shift)) return shift;
    }
    return nearest;
}

Vec2 wayToLie(const Object& thing, const Box& room, float apart, float inside,
              const std::function<bool(Vec2)>& suits) {
    constexpr float kBeside = 0.06f;  // it rolls a little: then it still lies right
    constexpr float kAtEdge = 0.02f;
    constexpr float kDetour = 0.25f;
    const Footprint footprint = lyingFootprint(thing);
    if (footprint.isEmpty()) return Vec2(0);
    const std::vector<Footprint> things = thingsBeside({&thing});
    const TableView picture(*thing.scene().findOne<Workbench>());
    const Vec2 low = footprint.low();
    const Vec2 high = footprint.high();
    const Box lying{Vec3(low.x, 0, low.y), Vec3(high.x, snugBounds(thing).size().y, high.y)};
    // If the picture is too small for the thing, its bounds are left out of account and the room
    // alone limits the search.
    const bool hasRoom = picture.hasRoomFor(lying);
    const Box seen = hasRoom ? picture.bounds() : room;
    const Vec3 nearest = glm::max(room.min, seen.min);
    const Vec3 farthest = glm::min(room.max, seen.max);
    const auto wayWithin = [&](float fromEdge, float gap) {
        const Vec3 margin(fromEdge, 0, fromEdge);
        const auto isRight = [&](Vec2 way) {
            const Vec3 there(way.x, 0, way.y);
            return (!suits || suits(way)) &&
                   (!hasRoom || picture.shows({lying.min + there - margin, lying.max + there + margin}));
        };
        return wayToFreePlace(footprint, things, Vec2(nearest.x, nearest.z) + fromEdge,
                              Vec2(farthest.x, farthest.z) - fromEdge, gap, isRight);
    };
    // The least that is asked. If this is met where it lies, it stays, so a thing isn't moved
    // merely to gain the wider margins below. A negative apart also lets it reach over the edge by
    // that much.
    const Vec2 close = wayWithin(inside + std::min(apart, 0.0f), apart);
    if (close == Vec2(0)) return Vec2(0);
    const Vec2 shift = wayWithin(inside + kAtEdge, std::max(apart, kBeside));
    const auto isFree = [&](Vec2 there, float gap) {
        return std::ranges::all_of(
            things, [&](const Footprint& other) { return footprint.gapTo(other, there) >= gap; });
    };
    // It doesn't go to the weapon's other side for a little more room.
    const bool isFar = glm::length(shift) > glm::length(close) + kDetour;
    // A detour of more than 0.25 isn't worth the margin: with close at 0.1 and shift at 0.5 it
    // takes close, provided that this is really free.
    if (isFar && isFree(close, apart)) return close;
    // If no gap was asked for and the new place would overlap something too, it stays where it is.
    return apart > 0 || isFree(shift, 0) ? shift : Vec2(0);
}

bool liesUnderWeapon(const DetailController& part) {
    constexpr float kHardly = -0.03f;
    const RootDetail* frame = part.game->rootDetail;
    return frame && lyingFootprint(*part.object).gapTo(frame->footprint()) < kHardly;
}

bool liesHidden(const DetailController& part) {
    return !isPlainToSee(part, Vec2(0)) || TableView(*part.game).covers(solidBounds(*part.object));
}

Footprint lyingFootprint(const Object& thing) {
    return Footprint(thing, [](const Object& other) { return other.get<RigidBody>() != nullptr; });
}

static bool liesFree(const Object& thing, float apart, Vec2 moved) {
    const Footprint footprint = lyingFootprint(thing);
    // The gap has to be larger than apart, so with 0 a thing that just touches another isn't free.
    return std::ranges::all_of(thingsBeside({&thing}),
                               [&](const Footprint& other) { return footprint.gapTo(other, moved) > apart; });
}

bool liesFree(const Object& thing, float apart) {
    return liesFree(thing, apart, Vec2(0));
}

// Asks about the spot on the table that lies behind the part in the picture, not the one straight
// below it. The way down is the height of its lowest point, as the table is at 0.
bool isSeenFree(const DetailController& part, float apart) {
    const Box box = snugBounds(*part.object);
    const Vec3 way = wayDownAsSeen(part.object->scene(), box.centre(), box.min.y);
    return liesFree(*part.object, apart, {way.x, way.z});
}

void layOnTable(const std::vector<DetailController*>& parts) {
    if (parts.empty()) return;
    std::vector<const Object*> laid;
    for (const DetailController* part : parts)
        laid.push_back(part->object);
    // Gathered once, without any of the parts to be laid. Each joins the list when it has its
    // place, so later ones keep clear of it.
    std::vector<Footprint> things = thingsBeside(laid);
    const auto lay = [&](DetailController& part, bool onlyIfFree) {
        const Box room = roomOf(part);
        const Footprint footprint(*part.object);
        const Vec2 low(room.min.x, room.min.z);
        const Vec2 high(room.max.x, room.max.z);
        const Vec2 shift = wayToFreePlace(footprint, things, low, high, onlyIfFree ? 0 : kGap);
        // Returns before anything is changed, so the part is neither moved nor in the way of
        // others until its second turn.
        if (onlyIfFree && shift != Vec2(0)) return false;
        // Works from above and from below: a lowest point at 0.3 gives -0.29, one at -0.1 gives
        // 0.11.
        const float up = kAboveTable - snugBounds(*part.object).min.y;
        part.object->setPosition(part.object->position() + Vec3(shift.x, up, shift.y));
        auto& body = *part.object->get<RigidBody>();
        // Without this it would go on with the speed it had before it was put down.
        body.setVelocity(Vec3(0));
        body.setAngularVelocity(Vec3(0));
        things.emplace_back(*part.object);
        return true;
    };
    // Whatever can stay where it is comes first.
    std::vector<DetailController*> moved;
    for (DetailController* part : parts) {
        if (!lay(*part, true)) moved.push_back(part);
    }
    // This time each is laid in any case, with kGap asked for around it, so the answer needn't be
    // looked at.
    for (DetailController* part : moved)
        lay(*part, false);
}
