#include "core/firing/ejected_rounds.h"

#include "core/firing/bullet_shell.h"
#include "core/game/game_controller.h"
#include "core/input/camera_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/detail_detachable.h"
#include "core/parts/loose_parts.h"
#include "core/parts/table_room.h"
#include "engine/scene/scene.h"

COMPONENT(EjectedRounds);

namespace {

constexpr int kLooksRound = 10;    // steps after a hand has let go
constexpr float kInTheAir = 0.4f;  // seconds
constexpr float kThrown = 0.35f;   // seconds for which it would fly on as it was thrown
constexpr float kFarthest = 1;     // ... but no farther than that
constexpr float kRise = 0.35f;     // over the straight way
constexpr float kSpin = 360;       // degrees on its way
constexpr float kDrop = 0.1f;      // over the table: from there it falls, and rings
constexpr float kFalls = 3.3f;     // units a second
constexpr float kLeap = 0.3f;      // in one step: it has been thrown out anew
constexpr float kOnTable = 0.15f;  // lower than that it lies

}  // namespace

void EjectedRounds::sceneStart() {
    game = object->scene().findOne<GameController>();
}

void EjectedRounds::find() {
    for (const auto& thing : object->scene().objects()) {
        if (thing->get<BulletShell>() && thing->get<RigidBody>() && !thing->get<DetailDetachable>())
            rounds.push_back({thing.get()});
    }
}

void EjectedRounds::physicsUpdate() {
    const MultiTouchController* fingers = game ? game->mtCtrl : nullptr;
    if (!fingers || game->isFiringGame()) return;
    if (rounds.empty()) find();
    quiet = fingers->touchedDetail_1 || fingers->touchedDetail_2 ? 0 : quiet + 1;
    for (Round& round : rounds)
        watch(round);
}

void EjectedRounds::watch(Round& round) {
    const auto* body = round.object->get<RigidBody>();
    if (!round.object->isActive() || !body) {
        round.isOut = round.isFlying = false;
        return;
    }
    const Vec3 place = round.object->position();
    const bool isThrown = !round.isOut || glm::distance(place, round.place) > kLeap;
    if (isThrown) {
        Vec2 way = Vec2(body->velocity().x, body->velocity().z) * kThrown;
        if (glm::length(way) > kFarthest) way *= kFarthest / glm::length(way);
        send(round, way);
    } else if (quiet == kLooksRound && !round.isFlying) {
        send(round, Vec2(0));
    }
    if (round.isFlying) fly(round);
    round.isOut = true;
    round.place = round.object->position();
}

void EjectedRounds::send(Round& round, Vec2 way) {
    Object& thing = *round.object;
    const Object* room = thing.scene().find(TableRoom::name);
    if (!room) return;
    const Vec3 from = thing.position();
    thing.setPosition(from + Vec3(way.x, 0, way.y));
    const Vec2 aside = wayToLie(thing, room->get<Collider>()->bounds(), game->cameraCtrl->tableInPicture());
    const float low = solidBounds(thing).min.y;
    thing.setPosition(from);
    way += aside;
    if (way == Vec2(0) && low < kOnTable) return;
    round.isFlying = true;
    round.from = from;
    round.to = from + Vec3(way.x, kDrop - low, way.y);
    round.turn = thing.rotation();
    round.share = 0;
    thing.get<RigidBody>()->setKinematic(true);
}

void EjectedRounds::fly(Round& round) {
    Object& thing = *round.object;
    round.share = std::min(round.share + kFrameTime / kInTheAir, 1.0f);
    const float risen = 4 * kRise * round.share * (1 - round.share);
    thing.setPosition(glm::mix(round.from, round.to, round.share) + kUp * risen);
    thing.setRotation(aroundAxis(kUp, kSpin * round.share) * round.turn);
    if (round.share < 1) return;
    round.isFlying = false;
    auto& body = *thing.get<RigidBody>();
    body.setKinematic(false);
    body.setVelocity(-kUp * kFalls);
}
