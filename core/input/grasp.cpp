#include "core/input/grasp.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

#include "core/input/exercise.h"
#include "core/parts/ghost.h"
#include "core/parts/hand.h"
#include "core/parts/legs.h"
#include "core/parts/loose_parts.h"
#include "core/parts/root_detail.h"
#include "engine/platform/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"

namespace {

constexpr float kReach = 20;

bool isTouchable(const Object& object) {
    return object.layer() == Layer::touchable && object.get<DetailController>();
}
DetailController* partOf(const Object* thing) {
    while (thing && !thing->get<DetailController>())
        thing = thing->parent();
    return thing ? thing->get<DetailController>() : nullptr;
}

}  // namespace

Grasp::Grasp(Scene& itsScene)
    : scene(itsScene),
      game(itsScene.findOne<Exercise>()),
      eye(itsScene.findOne<Camera>()),
      sight(itsScene.sight()) {}

Grasp::Hold Grasp::takenAt(Vec2 screenPoint, float reach) const {
    const Press press{screenPoint, reach, drawnAlong(eye->rayThrough(screenPoint))};
    if (isPullInVain(press.middle)) return Hold::of(game->rootDetail, press.middle.point);
    const std::vector<Hold> there = thingsAt(press);
    std::vector<Hold> possible;
    std::ranges::copy_if(there, std::back_inserter(possible),
                         [&](const Hold& hold) { return !isOutOfTheQuestion(hold, press, there); });
    Hold taken = nearestOf(std::move(possible), press);
    // A hurried hand aims where a ghost has just been, and comes down beside the part: on nothing, or on what
    // lies about and is of no use now.
    const bool hasMissed = !taken.on || (!isWanted(taken) && liesLoose(*taken.on));
    if (hasMissed && game->isTutorial() && reach > 0 && reach < kFingertip) {
        const Hold led = takenAt(screenPoint, kFingertip);
        const bool isMeant = taken.on && hits(press, *taken.on);
        if (led.part && (!isMeant || led.part->object->isPartOf(*taken.on->object))) return led;
    }
    taken.part = taken.by ? game->rootDetail : taken.on;
    return taken;
}

// What carries a trigger that can't be pulled now, as an open receiver does, isn't moved by who pulls it.
bool Grasp::isPullInVain(const Hold& hold) const {
    return game->isFiringGame() && hold.on && hold.seen != hold.on && hold.seen->isTrigger() &&
           !liesLoose(*hold.on);
}

// ---- What lies there ----

void Grasp::Found::add(std::vector<Hold>& all, Hold hold, float away) {
    hold.away = away;
    const auto known = std::ranges::find(all, hold.on, &Hold::on);
    if (!hold.on || (known != all.end() && known->away <= away)) return;
    (known == all.end() ? all.emplace_back() : *known) = hold;
}

std::vector<Grasp::Hold> Grasp::thingsAt(const Press& press) const {
    constexpr int kRings = 4;
    Found found;
    if (press.reach > 0) Found::add(found.near, stowedBehind(press.middle), 0);
    const std::vector<Shining> led = press.reach > 0 ? shining() : std::vector<Shining>();
    for (int ring = 0; ring <= (press.reach > 0 ? kRings : 0); ++ring) {
        const float away = press.reach * input().screen.y * static_cast<float>(ring) / kRings;
        const int directions = std::max(6 * ring, 1);
        for (int i = 0; i < directions; ++i) {
            const float angle = glm::two_pi<float>() * static_cast<float>(i) / static_cast<float>(directions);
            const Ray ray = eye->rayThrough(press.place + Vec2(std::cos(angle), std::sin(angle)) * away);
            addAlong(ray, ring == 0 ? press.middle : drawnAlong(ray), away, ring <= 1, found);
            for (const Shining& each : led) {
                const auto distance = sight.distanceTo(*each.look, ray);
                if (distance) Found::add(found.near, each.holdAt(ray.at(*distance)), away);
            }
        }
    }
    // What lies hidden only where it is seen close by. Or it can't be seen anywhere, as a bolt that was left
    // open: in a tutorial ghosts show that.
    for (const Hold& hold : found.hidden) {
        const bool isNear = std::ranges::find(found.near, hold.on, &Hold::on) != found.near.end();
        if (isNear || (!game->isTutorial() && !isSeen(*hold.on))) Found::add(found.near, hold, hold.away);
    }
    return found.near;
}

void Grasp::addAlong(const Ray& ray, const Hold& drawn, float away, bool isRightThere, Found& found) const {
    constexpr float kFlush = 0.01f;  // what stands out no more than that can't be felt
    Hold felt = feltAlong(ray);
    felt.seen = drawn.seen;
    Found::add(found.near, drawn.on == felt.on ? felt : drawn, away);
    if (!felt.on || felt.on == drawn.on) return;
    const bool isBehind = drawn.seen && glm::dot(felt.point - drawn.point, ray.direction) > -kFlush;
    const bool isCarried = drawn.seen && felt.on->object->isPartOf(*drawn.seen->object);
    // Who folds a stock doesn't mean the cleaning kit in there, unless that is seen through it.
    if (game->isFiringGame() && isCarried && felt.on->isStowed() && drawn.seen != game->rootDetail &&
        !drawn.isSeenThrough)
        return;
    // What else sits in the part that is seen there, or in the frame, is felt through that: where a tutorial
    // wants it; without one right under the finger.
    const bool isFelt = isCarried && (game->isTutorial() ? isWanted(*felt.on) : isRightThere);
    Found::add(isBehind && !isFelt ? found.hidden : found.near, felt,
               away + kUnseen * kFingertip * input().screen.y);
}

// ---- What is out of the question ----

bool Grasp::isOutOfTheQuestion(const Hold& hold, const Press& press, const std::vector<Hold>& there) const {
    // A catch is worked where it is seen, and a fingertip around it.
    if (hold.by && std::ranges::find(there, hold.by, &Hold::on) != there.end()) return true;
    // Who presses on a part that can't be moved now hardly means its neighbour, which would end the lesson.
    const Hold& middle = press.middle;
    const bool isOnAnother = middle.seen != middle.on;
    const bool isBeside = hold.away > kFingertip / 4 * input().screen.y;
    if (game->isTutorial() && isOnAnother && isBeside && !isWanted(meantBy(hold))) return true;
    // From farther away a hand can only mean what the ghosts lead.
    return press.reach >= kFingertip && !isWanted(meantBy(hold));
}

// ---- What is nearest ----

Grasp::Hold Grasp::nearestOf(std::vector<Hold> there, const Press& press) const {
    for (Hold& hold : there)
        hold = meantBy(hold);
    const float fingertip = kFingertip * input().screen.y;
    const DetailController* under = press.middle.on;
    // Who shoots looks elsewhere, and comes down beside the trigger: on nothing, or on what carries that.
    const auto isMissed = [&](const DetailController& part) {
        const bool isBeside = !under || part.object->isPartOf(*under->object);
        return !game->isTutorial() && isBeside && part.isReadyToPull();
    };
    const auto cost = [&](const Hold& hold) {
        const float nearer = hits(press, *hold.on) ? kHitLoose : isMissed(*hold.on) ? kReadyTrigger : 0;
        return std::pair(!keepsItsPlace(press) || hold.on != under, costOf(hold) - nearer * fingertip);
    };
    const auto nearest = std::ranges::min_element(there, {}, cost);
    return nearest == there.end() ? Hold() : *nearest;
}

bool Grasp::hits(const Press& press, const DetailController& part) const {
    constexpr float kSmall = 5;  // fingertips
    if (!game->isTutorial() || press.middle.seen != &part || !liesLoose(part)) return false;
    const Vec2 size(eye->toScreen(sight.boundsOf(*part.object)).size());
    return glm::length(size) < kSmall * kFingertip * input().screen.y;
}

bool Grasp::keepsItsPlace(const Press& press) const {
    const DetailController* part = press.middle.on;
    return part && part != game->rootDetail && part->way().canBeSafe() && !part->way().comesOff();
}

std::optional<Vec2> Grasp::partBeside(Vec2 screenPoint, float fingertips) const {
    constexpr int kRings = 6;
    constexpr int kDirections = 24;
    for (int i = 0; i < kRings * kDirections; ++i) {
        const float away =
            fingertips * kFingertip * input().screen.y * static_cast<float>(i / kDirections + 1) / kRings;
        const float angle = glm::two_pi<float>() * static_cast<float>(i % kDirections) / kDirections;
        const Vec2 place = screenPoint + Vec2(std::cos(angle), std::sin(angle)) * away;
        const DetailController* part = drawnAlong(eye->rayThrough(place)).on;
        if (part && part != game->rootDetail) return place;
    }
    return std::nullopt;
}

bool Grasp::frees(const Hold& hold, Vec3 drag) const {
    return isWanted(*hold.by) || hold.on->way().isWayOn(drag, hold.point);
}

bool Grasp::isSeen(const DetailController& part) const {
    constexpr int kCells = 8;
    const Box region = eye->toScreen(sight.boundsOf(*part.object));
    for (int cell = 0; cell < kCells * kCells; ++cell) {
        const Vec2 share = (Vec2(cell % kCells, cell / kCells) + 0.5f) / static_cast<float>(kCells);
        if (seenAt(Vec2(region.min) + Vec2(region.size()) * share) == &part) return true;
    }
    return false;
}

std::vector<Grasp::Shining> Grasp::shining() const {
    std::vector<Shining> all;
    if (!game->isTutorial()) return all;
    for (const auto& object : scene.objects()) {
        const Ghost* ghost = object->isActive() ? object->get<Ghost>() : nullptr;
        const Hold taken = ghost ? meantBy(takenOn(*ghost->of)) : Hold();
        if (!taken.on || taken.on->touchedDown || !isWanted(taken)) continue;
        all.push_back({taken, ghost->of, ghost->of});
        // Where it is laid its ghost is far from it.
        if (!liesLoose(*taken.on)) all.push_back({taken, object.get(), ghost->of});
    }
    return all;
}

Grasp::Hold Grasp::Shining::holdAt(Vec3 point) const {
    Hold hold = taken;
    hold.point = point;
    hold.ahead = hold.point - Vec3(of->toWorld() * glm::inverse(look->toWorld()) * Vec4(hold.point, 1));
    return hold;
}

float Grasp::costOf(const Hold& hold) const {
    const float fingertip = kFingertip * input().screen.y;
    if (hold.on == game->rootDetail) return 2 * fingertip;
    const Box box = sight.boundsOf(*hold.on->object);
    const Vec2 size = box.isEmpty() ? Vec2(0) : Vec2(eye->toScreen(box.max) - eye->toScreen(box.min));
    const float doublings = std::log2(std::max(std::abs(size.x * size.y), 1.0f)) / 2;
    const bool isHandedOn = isWanted(hold) && !hold.by && !game->wants(*hold.on);
    const float wanted = !isWanted(hold) ? 0 : isHandedOn ? kWanted - kHandedOn : kWanted;
    return hold.away + (kSmaller * doublings - wanted) * fingertip;
}

bool Grasp::isWanted(const DetailController& part) const {
    return game->wants(part) || std::ranges::any_of(game->details, [&](const auto* other) {
               return game->wants(*other) && other->isFreedBy(part);
           });
}

Grasp::Hold Grasp::meantBy(const Hold& hold) const {
    if (!hold.on) return hold;
    for (const Object* carrier = hold.on->object->parent(); carrier; carrier = carrier->parent()) {
        auto* under = carrier->get<DetailController>();
        if (!under || !isTouchable(*carrier) || !game->wants(*under)) continue;
        // What lies on the table is picked up also by its catch.
        return isWanted(hold) && !liesLoose(*under)
                   ? hold
                   : Hold{.on = under, .point = hold.point, .away = hold.away, .ahead = hold.ahead};
    }
    return hold;
}

Grasp::Hold Grasp::takenOn(const Object& thing) const {
    for (const Object* carrier = &thing; carrier; carrier = carrier->parent()) {
        auto* part = carrier->get<DetailController>();
        if (!part) continue;
        if (isTouchable(*carrier)) return {.on = part};
        if (DetailController* by = catchOf(*part)) return {.on = part, .by = by};
    }
    return {};
}

DetailController* Grasp::catchOf(const DetailController& body) const {
    // One that has other work to do is meant only where ghosts show that. So is any in a tutorial, which a
    // wrong step would end.
    const auto standsFor = [&](const DetailController* one) {
        return body.isTakenBy(*one) && isTouchable(*one->object) && one->object->isActive() &&
               (isWanted(*one) || (one->givesToPull() && !game->isTutorial()));
    };
    const auto found = std::ranges::find_if(game->details, standsFor);
    return found == game->details.end() ? nullptr : *found;
}

// What is drawn there, to the last triangle. Where a step shows what is next through another part, that can
// be taken there. With x-ray on one only looks in, and takes what is outside, or what comes out of the frame.
Grasp::Hold Grasp::drawnAlong(const Ray& ray) const {
    const bool isXray = game->transparentLevel > 0;
    bool isInFrame = false;
    for (const Sight::Seen& seen : sight.along(ray)) {
        Hold taken = takenOn(*seen.object);
        if (!taken.on) continue;
        const bool isFrame = taken.on == game->rootDetail;
        if (seen.material->isTransparent() && (!isXray || isFrame)) {
            isInFrame |= isFrame;
            continue;
        }
        if (isXray && isInFrame && !taken.on->way().comesOff()) return {};
        taken.point = ray.at(seen.distance);
        taken.seen = partOf(seen.object);
        taken.isSeenThrough = seen.material->isTransparent();
        return taken;
    }
    return {};
}

Grasp::Hold Grasp::stowedBehind(const Hold& hold) const {
    constexpr float kHatch = 15;  // millimetres: so near to its end, and to its middle line
    if (!hold.seen || hold.seen == game->rootDetail || !game->isFiringGame()) return {};
    for (DetailController* part : game->details) {
        const bool isStowed = part->isStowed() && !liesLoose(*part) &&
                              part->object->isPartOf(*hold.seen->object) && isTouchable(*part->object);
        const Vec3 out = isStowed ? part->way().wayOut() : Vec3(0);
        if (out == Vec3(0)) continue;
        const Box box = solidBounds(*part->object);
        if (box.max.y > hold.point.y) continue;  // it sits on that, and is seen
        const Vec3 fromMiddle = hold.point - box.centre();
        const float along = glm::dot(fromMiddle, out);
        Vec3 beside = fromMiddle - out * along;
        beside.y = 0;
        const float hatch = kHatch / scene.scale;
        if (along > glm::dot(glm::abs(out), box.size()) / 2 - hatch && glm::length(beside) < hatch)
            return {.on = part, .point = hold.point, .seen = hold.seen};
    }
    return {};
}

// What room for fingers is there. Where the frame comes first, which can't be moved, it is only what lies on
// it.
Grasp::Hold Grasp::feltAlong(const Ray& ray) const {
    const Physics& physics = scene.physics();
    const RayHit hit = physics.cast(ray, kReach, layerMask(Layer::touchable));
    const Hold own{.on = hit.collider ? hit.collider->object->get<DetailController>() : nullptr,
                   .point = hit.point};
    if (own.on && own.on != game->rootDetail) return own;
    // What is drawn on a part belongs to it, and so does what rides on it and can't be moved by itself now.
    // Both give way to a part that lies in them.
    constexpr unsigned kCarried = layerMask(Layer::piece) | layerMask(Layer::untouchable);
    for (const RayHit& piece : physics.castAll(ray, own.on ? hit.distance : kReach, kCarried)) {
        const Object* carrier = piece.collider->object;
        while (carrier && !isTouchable(*carrier))
            carrier = carrier->parent();
        if (carrier) return {.on = carrier->get<DetailController>(), .point = piece.point};
    }
    return own;
}

DetailController* Grasp::seenAt(Vec2 screenPoint) const {
    const std::vector<Sight::Seen> seen = sight.along(eye->rayThrough(screenPoint));
    return partOf(seen.empty() ? nullptr : seen.back().object);
}

std::vector<DetailController*> Grasp::under(const Hold& hold) const {
    std::vector<DetailController*> parts;
    const auto add = [&](const Object& other) {
        auto* part = other.get<DetailController>();
        const bool isFree = part && !part->touchedDown && part != game->rootDetail;
        if (isFree && isTouchable(other)) parts.push_back(part);
    };
    for (const Object* carrier = hold.on->object->parent(); carrier; carrier = carrier->parent())
        add(*carrier);
    if (hold.by) return parts;
    const Ray look = eye->rayThrough(Vec2(eye->toScreen(hold.point)));
    // What is drawn under it hides all that lies deeper.
    const std::vector<Sight::Seen> met = sight.through(look);
    const float held = glm::distance(look.origin, hold.point);
    const auto next = std::ranges::find_if(met, [&](const Sight::Seen& seen) {
        return seen.distance > held && !seen.material->isTransparent() &&
               !seen.object->isPartOf(*hold.on->object);
    });
    const auto isHidden = [&](const RayHit& hit) {
        return next != met.end() && hit.distance > next->distance &&
               !next->object->isPartOf(*hit.collider->object);
    };
    for (const RayHit& hit : scene.physics().castAll(look, kReach, layerMask(Layer::touchable))) {
        const auto* part = hit.collider->object->get<DetailController>();
        // What lies about under the weapon has nothing to do with it.
        if (part == game->rootDetail || (part && liesLoose(*part)) || isHidden(hit)) break;
        // Nor does a pull at something work what sits in it.
        if (part && !hit.collider->object->isPartOf(*hold.on->object)) add(*hit.collider->object);
    }
    return parts;
}
