#include "core/firing/ejected_rounds.h"

#include <algorithm>
#include <cmath>

#include "core/firing/bullet_shell.h"
#include "core/parts/detail_detachable.h"
#include "core/parts/fingers.h"
#include "core/parts/loose_parts.h"
#include "core/parts/table_room.h"
#include "core/parts/workbench.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"
#include "engine/scene/sight.h"

COMPONENT(EjectedRounds);

namespace {

constexpr int kLooksRound = 10;     // steps after all that a hand has let go lies still
constexpr float kInTheAir = 0.4f;   // seconds
constexpr float kRise = 0.35f;      // over where it comes from
constexpr float kClear = 0.01f;     // so far from others it lies where it has fallen
constexpr float kTouches = -0.03f;  // ... and stays until something lies so far over it
constexpr int kLeaves = 6;          // steps, until a case is out of the port and clear of the weapon
constexpr int kLands = 50;          // ... until it lies
constexpr float kHeap = 0.12f;      // so far from all parts they fall: a heap spreads
constexpr float kRollsOn = 0.15f;   // so far from the picture's edge
constexpr float kSpin = 360;        // degrees on its way
constexpr float kDrop = 0.1f;       // over the table: from there it falls, and rings
constexpr float kFalls = 3.3f;      // units a second
constexpr float kFalling = 9.81f;   // ... faster in each second
constexpr float kLeap = 0.3f;       // in one step: it has been thrown out anew
constexpr float kOnTable = 0.15f;   // lower than that it lies

}  // namespace

void EjectedRounds::sceneStart() {
    game = object->scene().findOne<Workbench>();
}

void EjectedRounds::find() {
    for (const auto& thing : object->scene().objects()) {
        if (thing->get<BulletShell>() && thing->get<RigidBody>() && !thing->get<DetailDetachable>())
            rounds.push_back({thing.get()});
    }
}

void EjectedRounds::physicsUpdate() {
    const Fingers* fingers = game ? game->fingers() : nullptr;
    if (!fingers) return;
    if (rounds.empty()) find();
    // What falls on a cartridge goes aside itself.
    const bool isQuiet =
        !fingers->holdAnything() && std::ranges::none_of(game->details, &DetailController::isLanding);
    quiet = isQuiet ? quiet + 1 : 0;
    if (falling > 0) --falling;
    for (Round& round : rounds)
        watch(round);
    if (looksAtCases()) isLittered = false;
}

// Once after some shots: an open slide may lie over them now. Later parts are laid on them.
bool EjectedRounds::looksAtCases() const {
    return isLittered && falling == 0 && quiet >= kLooksRound;
}

void EjectedRounds::watch(Round& round) {
    const auto* body = round.object->get<RigidBody>();
    if (!round.object->isActive()) {
        round.isOut = round.isFlying = false;
        return;
    }
    const Vec3 place = round.object->position();
    const bool isThrown = !round.isOut || glm::distance(place, round.place) > kLeap;
    round.thrownFor = isThrown ? 0 : round.thrownFor + 1;
    const bool isLeft = game->isFiringGame() && round.object->get<BulletShell>()->isBulletFired;
    const bool isLookedAt = isLeft ? looksAtCases() : quiet == kLooksRound;
    if (isLeft && round.thrownFor == kLeaves) {
        throwToRoom(*round.object);
        isLittered = true;
        falling = kLands;
    } else if (!isLeft && isThrown) {
        send(round, wayThrown(*body));
    } else if (isLookedAt && !round.isFlying && liesInTheWay(*round.object)) {
        send(round, Vec2(0));
    }
    if (round.isFlying && !round.flight.step(*round.object)) {
        round.isFlying = false;
        round.flight.end(*round.object, kFalls);
    }
    round.isOut = true;
    round.place = round.object->position();
}

bool EjectedRounds::liesInTheWay(const Object& thing) const {
    const Vec3 eye = thing.scene().findOne<Camera>()->object->position();
    return thing.scene().sight().mayBeHidden(thing, eye) && !liesFree(thing, kTouches);
}

Vec2 EjectedRounds::wayToRoom(Object& thing, Vec2 way, float apart) const {
    const Object* room = thing.scene().find(TableRoom::name);
    if (!room) return way;
    const Vec3 from = thing.position();
    thing.setPosition(from + Vec3(way.x, 0, way.y));
    way += wayToLie(thing, room->get<Collider>()->bounds(), apart, kRollsOn);
    thing.setPosition(from);
    return way;
}

void EjectedRounds::throwToRoom(Object& thing) const {
    auto& body = *thing.get<RigidBody>();
    const Vec2 way = wayToRoom(thing, wayThrown(body), kHeap);
    const float up = std::sqrt(2 * kFalling * kRise);
    const float seconds = (up + std::sqrt(2 * kFalling * (kRise + thing.position().y))) / kFalling;
    body.setVelocity({way.x / seconds, up, way.y / seconds});
}

void EjectedRounds::send(Round& round, Vec2 way) {
    Object& thing = *round.object;
    const float low = solidBounds(thing).min.y;
    // From under the weapon it comes along the table.
    const bool isLying = way == Vec2(0) && low < kOnTable;
    way = wayToRoom(thing, way, kClear);
    if (way == Vec2(0) && low < kOnTable) return;
    round.isFlying = true;
    const Vec3 from = thing.position();
    const Vec3 to = from + Vec3(way.x, kDrop - low, way.y);
    const float rise = isLying ? 0 : kRise;
    round.flight.begin(thing, to, thing.rotation(), std::max(from.y, to.y) + rise, kInTheAir,
                       isLying ? 0 : kSpin);
}
