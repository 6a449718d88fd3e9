#include "testing/ghost_track.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <utility>

#include "core/game/clip_player.h"
#include "core/game/game_controller.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/mechanisms/fire_control/striker.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "core/parts/legs.h"
#include "engine/base/text.h"
#include "engine/scene/scene.h"

namespace {

constexpr int kLongest = 60 * 120;  // frames
constexpr int kBetween = 3;
constexpr float kNear = 0.1f;      // units: so far a spring may nudge it on
constexpr float kAlike = 10;       // degrees, for a lever
constexpr float kRidesAlike = 45;  // for what slides: it may turn a little with what it rides on
constexpr float kExact = 0.01f;
constexpr float kExactTurn = 2;
constexpr size_t kStop = 3;  // pictures
constexpr float kMoved = 1e-4f;
constexpr float kTurned = 0.01f;

// What carries the part now.
DetailController* carrierOf(const DetailController& part) {
    const Object* above = part.object->parent();
    while (above && !above->get<DetailController>())
        above = above->parent();
    return above ? above->get<DetailController>() : nullptr;
}

}  // namespace

GhostTrack::GhostTrack(GameController& game, const std::function<void()>& look) {
    TutorialAnimationController& tutor = *game.tutor_animation;
    const auto runUntil = [&](bool isAtEnd, const std::function<void()>& see) {
        for (int i = 0; i < kLongest && tutor.isAtEnd() != isAtEnd; ++i) {
            tutor.frameUpdate();
            if (i % kBetween == 0) see();
        }
    };
    runUntil(true, [] {});
    runUntil(false, [] {});
    runUntil(true, [&] {
        pictures.push_back(take(game));
        look();
    });
    pictures.push_back(take(game));
}

GhostTrack::Picture GhostTrack::take(GameController& game) {
    Picture picture;
    for (const auto& object : game.object->scene().objects()) {
        const auto* ghost = object->get<Ghost>();
        if (ghost && ghost->ledBy) continue;  // the game takes that part along
        auto* part = (ghost ? *ghost->of : *object).get<DetailController>();
        // A ghost comes after its part.
        if (part && object->isActive()) picture[part] = {object->position(), object->rotation()};
    }
    return picture;
}

// Since the picture before; what rides on it moves along.
DetailController* GhostTrack::ledIn(size_t picture) const {
    const auto hasMoved = [&](DetailController* part) {
        const auto before = pictures[picture - 1].find(part);
        const auto now = pictures[picture].find(part);
        return before != pictures[picture - 1].end() && now != pictures[picture].end() &&
               (glm::distance(before->second.place, now->second.place) > kMoved ||
                angleBetween(before->second.turn, now->second.turn) > kTurned);
    };
    for (const auto& [part, pose] : pictures[picture]) {
        if (!hasMoved(part)) continue;
        DetailController* led = part;
        for (auto* under = part; under; under = carrierOf(*under)) {
            if (hasMoved(under)) led = under;
        }
        return led;
    }
    return nullptr;
}

GhostTrack::Way GhostTrack::firstWay() const {
    Way way;
    for (size_t i = 1; i < pictures.size(); ++i) {
        DetailController* led = ledIn(i);
        if (!way.part && led) way = {led, {pictures[i - 1].at(led)}};
        if (led && led != way.part) break;
        if (way.part) way.poses.push_back(pictures[i].at(way.part));
    }
    return way;
}

std::string GhostTrack::mistakes(const TutorClip& clip) const {
    std::string all;
    std::map<DetailController*, int> moves;
    for (const ClipMove& move : clip.moves)
        ++moves[move.part];
    for (const auto& [part, count] : moves) {
        // Whether a trigger comes forward again depends on what it has let go.
        const bool isTrigger = dynamic_cast<const Trigger*>(part);
        // A striker may be caught by the sear later in the clip, as what carries it goes in.
        const auto* striker = dynamic_cast<const Striker*>(part);
        const bool isHeld = striker && striker->isCocked;
        // Another part, put on later in the clip, takes this one home.
        const Leg& leg = part->way().current();
        const bool isDriven = leg.driver && leg.isDriven();
        if (part->object->isActive() && !leg.isLoose && !isTrigger && !isHeld && !isDriven)
            all += mistakeOf(*part, count);
    }
    return all.empty() ? "" : clip.name + ":" + all;
}

std::string GhostTrack::mistakeOf(DetailController& part, int mostArrivals) const {
    DetailController* carrier = carrierOf(part);
    const Quat back = glm::inverse(carrier->object->rotation());
    const Vec3 place = back * (part.object->position() - carrier->object->position());
    const Quat turn = back * part.object->rotation();
    float distance = 0, angle = 0;
    int arrivals = 0;
    size_t still = kStop;
    for (const Picture& picture : pictures) {
        const Pose& under = picture.at(carrier);
        const Pose& ghost = picture.at(&part);
        distance = glm::distance(glm::inverse(under.turn) * (ghost.place - under.place), place);
        angle = angleBetween(glm::inverse(under.turn) * ghost.turn, turn);
        // It may pass there on its way.
        still = distance < kExact && angle < kExactTurn ? still + 1 : 0;
        arrivals += still == kStop;
    }
    const bool slides = part.way().current().turns == Leg::none;
    const std::string name = " the ghost of " + part.object->name;
    if (distance > kNear || angle > (slides ? kRidesAlike : kAlike)) {
        const float scale = part.object->scene().scale;
        return name + " ends " + toText(std::round(distance * scale)) + " mm and " +
               toText(std::round(angle)) + " degrees from its part;";
    }
    if (arrivals <= mostArrivals) return "";
    return name + " goes home " + std::to_string(arrivals) + " times;";
}
