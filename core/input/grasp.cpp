#include "core/input/grasp.h"

#include <algorithm>
#include <cmath>

#include "core/game/clip_player.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"

namespace {

constexpr float kReach = 20;
constexpr float kWanted = 0.5f;  // fingertips by which what is to be moved next counts as nearer

bool isTouchable(const Object& object) {
    return object.layer() == Layer::touchable && object.get<DetailController>();
}

}  // namespace

Grasp::Grasp(Scene& itsScene)
    : scene(itsScene),
      game(itsScene.findOne<GameController>()),
      eye(itsScene.findOne<Camera>()),
      sight(itsScene) {}

Grasp::Hold Grasp::takenAt(Vec2 screenPoint, float reach) const {
    constexpr int kRings = 4;
    constexpr float kUnseen = 0.06f;  // fingertips by which what is only felt counts as farther
    std::vector<Hold> near;           // the place of each part that is nearest to the middle
    const std::vector<Shining> all = reach > 0 ? shining() : std::vector<Shining>();
    // In free firing a hand may mean the small part over which a large ghost goes.
    const float farther = game->isTutorial() ? 0 : kWanted * kFingertip * input().screen.y;
    const auto add = [&near](const Hold& hold, float away) {
        const auto known = std::ranges::find(near, hold.part, &Hold::part);
        if (!hold.part || (known != near.end() && known->away <= away)) return;
        (known == near.end() ? near.emplace_back() : *known) = {hold.part, hold.point, away, hold.ahead};
    };
    for (int ring = 0; ring <= (reach > 0 ? kRings : 0); ++ring) {
        const float away = reach * input().screen.y * static_cast<float>(ring) / kRings;
        const int directions = std::max(6 * ring, 1);
        for (int i = 0; i < directions; ++i) {
            const float angle = glm::two_pi<float>() * static_cast<float>(i) / static_cast<float>(directions);
            const Ray ray = eye->rayThrough(screenPoint + Vec2(std::cos(angle), std::sin(angle)) * away);
            const Hold felt = feltAlong(ray);
            const Hold drawn = drawnAlong(ray);
            add(drawn.part == felt.part ? felt : drawn, away);
            add(felt, away + kUnseen * kFingertip * input().screen.y);
            for (const Shining& each : all) {
                if (sight.meets(ray, *each.look)) add(each.holdAlong(ray), away + farther);
            }
        }
    }
    for (Hold& hold : near)
        hold.part = meantBy(*hold.part);
    if (near.empty()) return {};
    return *std::ranges::min_element(near, {}, [this](const Hold& hold) { return costOf(hold); });
}

bool Grasp::isInReach(const DetailController& part) const {
    constexpr int kCells = 6;
    const Box region = eye->toScreen(sight.boundsOf(*part.object));
    for (int cell = 0; cell < kCells * kCells; ++cell) {
        const Vec2 share = (Vec2(cell % kCells, cell / kCells) + 0.5f) / static_cast<float>(kCells);
        if (takenAt(Vec2(region.min) + Vec2(region.size()) * share, 0).part == &part) return true;
    }
    return false;
}

std::vector<Grasp::Shining> Grasp::shining() const {
    std::vector<Shining> all;
    if (!isGuided()) return all;
    for (const auto& object : scene.objects()) {
        const Ghost* ghost = object->isActive() ? object->get<Ghost>() : nullptr;
        DetailController* taken = ghost ? takenOn(*ghost->of) : nullptr;
        DetailController* part = taken ? meantBy(*taken) : nullptr;
        if (!part || part->touchedDown || !isWanted(*part)) continue;
        all.push_back({part, ghost->of, ghost->of});
        // Where it is laid its ghost is far from it.
        if (!liesLoose(*part)) all.push_back({part, object.get(), ghost->of});
    }
    return all;
}

Grasp::Hold Grasp::Shining::holdAlong(const Ray& ray) const {
    const Vec3 seen = ray.at(distanceTo(*look, ray).value_or(0));
    return {part, seen, 0, seen - Vec3(of->toWorld() * glm::inverse(look->toWorld()) * Vec4(seen, 1))};
}

float Grasp::costOf(const Hold& hold) const {
    constexpr float kSmaller = 0.07f;  // fingertips by which a part counts as nearer than one twice as large
    const float fingertip = kFingertip * input().screen.y;
    if (hold.part == game->rootDetail) return 2 * fingertip;
    const Box box = sight.boundsOf(*hold.part->object);
    const Vec2 size = box.isEmpty() ? Vec2(0) : Vec2(eye->toScreen(box.max) - eye->toScreen(box.min));
    const float doublings = std::log2(std::max(std::abs(size.x * size.y), 1.0f)) / 2;
    return hold.away + (kSmaller * doublings - (isWanted(*hold.part) ? kWanted : 0)) * fingertip;
}

bool Grasp::isWanted(const DetailController& part) const {
    const TutorialAnimationController* tutor = game->tutor_animation;
    return isGuided() && (tutor->wants(part) || std::ranges::any_of(game->details, [&](const auto* other) {
                              return tutor->wants(*other) && ReleaseButton::isHoldOn(part, *other);
                          }));
}

DetailController* Grasp::meantBy(DetailController& part) const {
    // In free firing a hand may want something else than the ghosts show.
    if (!game->isTutorial() || !game->tutor_animation || game->tutor_animation->wants(part)) return &part;
    for (const Object* carrier = part.object->parent(); carrier; carrier = carrier->parent()) {
        auto* under = carrier->get<DetailController>();
        if (!under || !isTouchable(*carrier) || !game->tutor_animation->wants(*under)) continue;
        // What lies on the table is picked up also by its catch.
        return isWanted(part) && !liesLoose(*under) ? &part : under;
    }
    return &part;
}

DetailController* Grasp::takenOn(const Object& thing) const {
    for (const Object* carrier = &thing; carrier && !carrier->get<Ghost>(); carrier = carrier->parent()) {
        auto* part = carrier->get<DetailController>();
        if (!part) continue;
        if (isTouchable(*carrier)) return part;
        const auto holds = [part](const DetailController* other) {
            return isTouchable(*other->object) && other->object->isActive() &&
                   ReleaseButton::isHoldOn(*other, *part);
        };
        const auto found = std::ranges::find_if(game->details, holds);
        if (found != game->details.end()) return *found;
    }
    return nullptr;
}

// What is drawn there, to the last triangle. Where a step shows what is next through another part, that can
// be taken there. With x-ray on one only looks in, and takes what is outside, or what comes out of the frame.
Grasp::Hold Grasp::drawnAlong(const Ray& ray) const {
    const bool isXray = game->transparentLevel > 0;
    bool isInFrame = false;
    for (const Sight::Seen& seen : sight.along(ray)) {
        DetailController* part = takenOn(*seen.object);
        if (!part) continue;
        const bool isFrame = part == game->rootDetail;
        if (seen.material->isTransparent() && (!isXray || isFrame)) {
            isInFrame |= isFrame;
            continue;
        }
        if (isXray && isInFrame && !part->way().comesOff()) return {};
        return {part, ray.at(seen.distance)};
    }
    return {};
}

// What room for fingers is there. Where the frame comes first, which can't be moved, it is only what lies on
// it.
Grasp::Hold Grasp::feltAlong(const Ray& ray) const {
    const Physics& physics = scene.physics();
    const RayHit hit = physics.cast(ray, kReach, layerMask(Layer::touchable));
    const Hold own{hit.collider ? hit.collider->object->get<DetailController>() : nullptr, hit.point};
    if (own.part && own.part != game->rootDetail) return own;
    // What is drawn on a part belongs to it, and so does what rides on it and can't be moved by itself now.
    // Both give way to a part that lies in them.
    constexpr unsigned kCarried = layerMask(Layer::piece) | layerMask(Layer::untouchable);
    for (const RayHit& piece : physics.castAll(ray, kReach, kCarried)) {
        if (own.part && piece.distance > hit.distance) break;
        const Object* carrier = piece.collider->object;
        while (carrier && !isTouchable(*carrier))
            carrier = carrier->parent();
        if (carrier) return {carrier->get<DetailController>(), piece.point};
    }
    return own;
}

bool Grasp::isGuided() const {
    return game->tutor_animation && (game->isTutorial() || game->isFiringGame()) &&
           game->tutor_animation->isShowing();
}

DetailController* Grasp::seenAt(Vec2 screenPoint) const {
    const std::vector<Sight::Seen> seen = sight.along(eye->rayThrough(screenPoint));
    const Object* thing = seen.empty() ? nullptr : seen.back().object;
    while (thing && !thing->get<DetailController>())
        thing = thing->parent();
    return thing ? thing->get<DetailController>() : nullptr;
}

bool Grasp::isCartonAt(Vec2 screenPoint) const {
    const std::vector<Sight::Seen> seen = sight.along(eye->rayThrough(screenPoint));
    return !seen.empty() && isCarton(*seen.back().object);
}

std::vector<DetailController*> Grasp::under(const Hold& hold) const {
    std::vector<DetailController*> parts;
    const auto add = [&](const Object& other) {
        auto* part = other.get<DetailController>();
        const bool isFree = part && !part->touchedDown && part != game->rootDetail;
        if (isFree && isTouchable(other)) parts.push_back(part);
    };
    for (const Object* carrier = hold.part->object->parent(); carrier; carrier = carrier->parent())
        add(*carrier);
    const Ray look = eye->rayThrough(Vec2(eye->toScreen(hold.point)));
    for (const RayHit& hit : scene.physics().castAll(look, kReach, layerMask(Layer::touchable))) {
        const auto* part = hit.collider->object->get<DetailController>();
        // What lies about under the weapon has nothing to do with it.
        if (part == game->rootDetail || (part && liesLoose(*part))) break;
        add(*hit.collider->object);
    }
    return parts;
}
