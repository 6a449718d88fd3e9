#include "core/game/room_in_picture.h"

#include <map>

#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/parts/loose_parts.h"
#include "engine/scene/scene.h"
#include "engine/scene/sight.h"

namespace {

constexpr float kHand = 0.05f;  // it goes on a little

// Led that way from where it is now, without what rides on it. What is not there in this game takes no room.
Box boundsAlone(const Object& thing, const Mat4& way = Mat4(1)) {
    Box own;
    const auto add = [&](const Box& box) {
        for (const Vec3 corner : box.corners())
            own.add(Vec3(way * Vec4(corner, 1)));
    };
    if (thing.layer() == Layer::zone || !thing.isActive()) return own;
    for (int i = 0; const auto* collider = thing.get<Collider>(i); ++i) {
        if (collider->shape()) add(collider->bounds());
    }
    // A muzzle brake is only drawn, and belongs to its barrel.
    if (own.isEmpty() && thing.get<ModelView>()) {
        if (const Box drawn = thing.scene().sight().boundsOf(thing); !drawn.isEmpty()) add(drawn);
    }
    return own;
}

void addAll(const Object& thing, std::vector<Box>& room) {
    if (const Box own = boundsAlone(thing); !own.isEmpty()) room.push_back(own);
    for (const Object* child : thing.allChildren())
        addAll(*child, room);
}

Mat4 poseAt(Vec3 place, Quat turn) {
    return glm::translate(Mat4(1), place) * glm::mat4_cast(turn);
}

Mat4 wayTo(const DetailController& part, const Legs::Place& place) {
    const Legs::Spot spot = part.way().spot(*place.leg, std::max(place.fraction, 0.0f));
    return poseAt(spot.position, part.carrierOn(*place.leg)->rotation() * fromEuler(spot.angles)) *
           glm::inverse(poseAt(part.object->position(), part.object->rotation()));
}

// With some in between where a part turns: on its way round it may reach farther than at either end.
std::vector<Legs::Place> closely(const std::vector<Legs::Place>& places) {
    constexpr int kPieces = 4;
    std::vector<Legs::Place> all;
    for (const Legs::Place& place : places) {
        const bool isTurning = !all.empty() && all.back().leg == place.leg &&
                               (place.leg->turns != Leg::none || place.leg->tilts);
        const float from = isTurning ? all.back().fraction : place.fraction;
        for (int i = 1; isTurning && i < kPieces; ++i)
            all.push_back({place.leg, glm::mix(from, place.fraction, static_cast<float>(i) / kPieces)});
        all.push_back(place);
    }
    return all;
}

// Goes through the steps of a game, and finds the room that parts take on their ways.
class Walk {
public:
    // Around the part, and the hand that pushes it.
    void go(const ClipMove& move);
    std::vector<Box> room;

private:
    // To where the steps so far have brought it, with what carries it.
    Mat4 wayOf(const Object* thing) const;
    // Led that way from where it is now, with all that rides on it by then.
    Box boundsOn(const Mat4& way, const Object& thing) const;

    struct Standing {
        Legs::Place place;
        const Object* on;  // the table, where that is null
        Mat4 way;          // as if what carries it had stayed
    };
    std::map<const Object*, Standing> moved;
};

Mat4 Walk::wayOf(const Object* thing) const {
    while (thing && !moved.contains(thing))
        thing = thing->parent();
    return thing ? wayOf(moved.at(thing).on) * moved.at(thing).way : Mat4(1);
}

Box Walk::boundsOn(const Mat4& way, const Object& thing) const {
    Box all = boundsAlone(thing, way);
    for (const Object* child : thing.allChildren()) {
        if (!moved.contains(child)) all.add(boundsOn(way, *child));
    }
    for (const auto& [other, standing] : moved) {
        if (standing.on == &thing) all.add(boundsOn(way * standing.way, *other));
    }
    return all;
}

void Walk::go(const ClipMove& move) {
    const DetailController& part = *move.part;
    const Object* thing = part.object;
    const Legs& legs = part.way();
    const auto known = moved.find(thing);
    const Legs::Place start = known == moved.end() ? legs.place() : known->second.place;
    Mat4 way = wayOf(thing);
    Vec3 aside(0);  // what rises is pushed away
    std::optional<Legs::Place> last;
    for (const Legs::Place& place : closely(legs.wayTo(start, move.leg, move.fraction))) {
        if (place.leg->isLoose) {
            if (!last) continue;
            way = glm::translate(Mat4(1), ClipPlayer::wayOff(part, *last)) * way;
            moved[thing] = {place, nullptr, way};
            if (part.comesOffWithAJerk()) room.push_back(boundsOn(way, *thing));
            continue;
        }
        const Vec3 before = boundsOn(way, *thing).centre();
        moved[thing] = {place, part.carrierOn(*place.leg), wayTo(part, place)};
        way = wayOf(thing);
        const Box there = boundsOn(way, *thing);
        const Vec3 direction = there.centre() - before;
        const Vec3 seen = DetailController::seenWay(direction);
        last = place;
        // A hand has it about its middle that puts it on.
        if (start.leg->isLoose) {
            room.push_back({there.centre() - there.size() / 4.0f, there.centre() + there.size() / 4.0f});
            continue;
        }
        if (place.leg->turns == Leg::none)
            aside += seen * glm::length(direction) - Vec3(direction.x, 0, direction.z);
        const Vec3 hand = aside + seen * kHand;
        room.push_back({there.min + hand, there.max + hand});
    }
    if (!last || !moved.at(thing).on) return;
    // Let go it may swing on.
    const bool isLetGo = !move.isHeld && !move.stays;
    for (const Legs::Place& place : closely(isLetGo ? legs.wayToRest(*last) : std::vector{*last})) {
        if (place.leg->isLoose) return;
        moved[thing] = {place, part.carrierOn(*place.leg), wayTo(part, place)};
        room.push_back(boundsOn(wayOf(thing), *thing));
    }
}

}  // namespace

std::vector<Box> roomOf(const Object& thing) {
    std::vector<Box> room;
    addAll(thing, room);
    return room;
}

std::vector<Box> roomInPicture(const GameController& game) {
    Walk walk;
    for (const auto& thing : game.object->scene().objects()) {
        if (thing->tag == Workbench::kShown) addAll(*thing, walk.room);
    }
    // What lies beside the weapon, as a bayonet does, may be put on.
    for (const DetailController* part : game.details) {
        const bool isBeside = liesLoose(*part) && !part->way().isEmpty();
        if (game.isFiringGame() && isBeside)
            walk.room.push_back(
                boundsAlone(*part->object, wayTo(*part, {part->way().at(part->way().first()), 0})));
    }
    if (game.tutor_animation) {
        for (const TutorClip& clip : game.tutor_animation->clipsFor(!game.isAttachingGame())) {
            for (const ClipMove& move : clip.moves) {
                const bool isAsked = !game.isFiringGame() || move.part->supply();
                if (move.part->object->isActive() && isAsked) walk.go(move);
            }
        }
    }
    std::erase_if(walk.room, [](const Box& box) { return box.isEmpty(); });
    return walk.room;
}
