#include "core/game/veils.h"

#include <algorithm>

#include "core/game/clip_player.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"

namespace {

constexpr int kLooksEvery = 30;  // steps
constexpr int kCells = 14;       // across the part, and up it
constexpr float kEnough = 150;   // pixels: there a finger finds it
constexpr float kMuch = 0.3f;    // ... as does this share of it

DetailController* partOf(const Object* thing) {
    while (thing && !thing->get<DetailController>() && !thing->get<Ghost>())
        thing = thing->parent();
    return thing ? thing->get<DetailController>() : nullptr;
}

}  // namespace

Veils::Veils(const GameController& itsGame) : game(itsGame), sight(itsGame.object->scene().sight()) {}

void Veils::watch() {
    const TutorialAnimationController* tutor = game.tutor_animation;
    if (!tutor || !game.mtCtrl || game.mtCtrl->touchedDetail_1) return;
    if (++waited % kLooksEvery != 0) return;
    veils.clear();
    for (const DetailController* part : game.details) {
        if (!tutor->wants(*part) || !part->object->isActive()) continue;
        for (Object* veil : before(*part))
            veils.push_back(veil);
    }
}

std::vector<Object*> Veils::before(const DetailController& part) const {
    const Camera& eye = *game.object->scene().findOne<Camera>();
    const Box box = sight.boundsOf(*part.object);
    if (box.isEmpty()) return {};
    const Box region = eye.toScreen(box);
    const float cellSize = region.size().x * region.size().y / (kCells * kCells);
    std::vector<Object*> hiding;
    int seen = 0;
    int hidden = 0;
    for (int cell = 0; cell < kCells * kCells; ++cell) {
        const Vec2 share = (Vec2(cell % kCells, cell / kCells) + 0.5f) / static_cast<float>(kCells);
        const Ray ray = eye.rayThrough(Vec2(region.min) + Vec2(region.size()) * share);
        if (!sight.meets(ray, *part.object)) continue;
        std::vector<Object*> inFront;
        bool isHiddenForGood = false;
        for (const Sight::Seen& thing : sight.through(ray)) {
            const DetailController* other = partOf(thing.object);
            if (!other) continue;
            if (thing.object->isPartOf(*part.object)) {
                if (isHiddenForGood) break;
                ++(inFront.empty() ? seen : hidden);
                if (static_cast<float>(seen) * cellSize > kEnough) return {};
                for (Object* one : inFront) {
                    if (std::ranges::count(hiding, one) == 0) hiding.push_back(one);
                }
                break;
            }
            if (thing.material->isTransparent()) continue;
            isHiddenForGood |= other == game.rootDetail || game.tutor_animation->uses(*other);
            inFront.push_back(other->object);
        }
    }
    const bool isFound = static_cast<float>(seen) > kMuch * static_cast<float>(seen + hidden);
    return isFound ? std::vector<Object*>() : hiding;
}
