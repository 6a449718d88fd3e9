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

constexpr int kLooksEvery = 45;    // steps
constexpr int kMostHops = 6;       // where there is no room it lies as it does
constexpr float kInTheAir = 0.5f;  // seconds
constexpr float kFall = 9.81f;
constexpr float kLiesStill = 0.05f;  // units a second

}  // namespace

void EjectedRounds::sceneStart() {
    game = object->scene().findOne<GameController>();
}

void EjectedRounds::physicsUpdate() {
    const MultiTouchController* fingers = game ? game->mtCtrl : nullptr;
    if (!fingers || game->isFiringGame()) return;
    const Vec3 now = game->cameraCtrl->Camera->position();
    const bool isStill = same(now, eye);
    const bool isFree = !fingers->touchedDetail_1 && !fingers->touchedDetail_2;
    eye = now;
    still = isStill ? still + 1 : 0;
    quiet = isStill && isFree ? quiet + 1 : 0;
    if (!isStill || quiet == 1) hops.clear();
    if (still > 0 && still % kLooksEvery == 0) tidy(quiet < kLooksEvery);
}

void EjectedRounds::tidy(bool isBusy) {
    const Box picture = game->cameraCtrl->tableInPicture();
    const auto isInPicture = [&picture](Vec3 place) {
        return place == glm::clamp(place, Vec3(picture.min.x, place.y, picture.min.z),
                                   Vec3(picture.max.x, place.y, picture.max.z));
    };
    const Object* room = object->scene().find(TableRoom::name);
    for (const auto& thing : object->scene().objects()) {
        auto* body = thing->isActive() && thing->get<BulletShell>() ? thing->get<RigidBody>() : nullptr;
        if (!body || !room || body->isKinematic() || thing->get<DetailDetachable>()) continue;
        if (glm::length(body->velocity()) > kLiesStill || hops[thing.get()] >= kMostHops) continue;
        if (isBusy && isInPicture(thing->position())) continue;
        const Vec2 way = wayToLie(*thing, room->get<Collider>()->bounds(), picture);
        if (way == Vec2(0)) continue;
        ++hops[thing.get()];
        body->setVelocity(Vec3(way.x, 0, way.y) / kInTheAir + kUp * (kFall * kInTheAir / 2));
    }
}
