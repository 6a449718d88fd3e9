/*
 * Puts the ring on the part that the tutorial's ghosts want moved next, and hides it when there is
 * none or the part is large enough in the picture. Each frame lateUpdate() asks smallOne() for
 * that part, then places and scales the ring by the part's bounds and the camera.
 */
#include "core/game/halo.h"

#include <algorithm>

#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"
#include "engine/scene/sight.h"

COMPONENT(Halo);

void Halo::measure() {
    // Has to be taken while the ring is still visible and unscaled, as the later scale is relative
    // to it.
    drawnRadius = object->scene().sight().boundsOf(*object).size().x / 2;
    object->child(0)->setActive(false);  // who photographs the weapon doesn't let it run
}

void Halo::sceneStart() {
    game = object->scene().findOne<GameController>();
    eye = object->scene().findOne<Camera>();
}

const DetailController* Halo::smallOne() const {
    constexpr float kSmall = 0.06f;  // of the picture's height
    const TutorialAnimationController* tutor = game ? game->tutor_animation : nullptr;
    if (!tutor || !tutor->isShowing() || game->gameState > GameController::playing) return nullptr;
    // The first part still waiting for a hand decides: if it is large enough, no later one is
    // tried.
    for (const ClipMove* move : tutor->shown()) {
        const DetailController& part = *move->part;
        if (part.touchedDown || !tutor->wants(part)) continue;
        const Box seen = eye->toScreen(object->scene().sight().boundsOf(*part.object));
        return glm::length(Vec2(seen.size())) < kSmall * input().screen.y ? &part : nullptr;
    }
    return nullptr;
}

void Halo::lateUpdate() {
    constexpr float kLeast = 0.024f;  // of the picture's height: its radius
    constexpr float kAround = 1.3f;   // times as far out as the part reaches
    constexpr float kOver = 0.15f;    // of its radius: it doesn't sink into what is around
    const DetailController* part = smallOne();
    object->child(0)->setActive(part != nullptr);
    if (!part) return;
    const Box box = object->scene().sight().boundsOf(*part->object);
    const Vec3 place(box.centre().x, box.max.y, box.centre().z);
    // How many pixels one unit of length takes up at that place.
    const float pixels =
        glm::distance(Vec2(eye->toScreen(place)), Vec2(eye->toScreen(place + Vec3(1, 0, 0))));
    const float reach = glm::length(Vec2(box.size().x, box.size().z)) / 2 * kAround;
    // At 1000 pixels of height and 200 pixels per unit the radius is at least 24 / 200 = 0.12
    // units.
    const float radius = std::max(reach, kLeast * input().screen.y / pixels);
    object->setPosition(place + kUp * (radius * kOver));
    object->setLocalScale(Vec3(radius / drawnRadius));
}
