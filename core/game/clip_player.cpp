#include "core/game/clip_player.h"

#include <algorithm>

#include "engine/scene/model_view.h"
#include "engine/scene/scene.h"

namespace {

constexpr float kSlideSpeed = 0.9f;  // units for each second
constexpr float kTurnSpeed = 90;
constexpr float kFullTurn = 360;
constexpr float kShortest = 0.35f;  // seconds
constexpr float kRest = 0.9f;       // before the clip begins again
const Vec3 kAway(0, 0.35f, 0);      // a loose part comes from above, and goes there
constexpr float kMoved = 0.02f;     // a way that ends so far off is another one

// With everything that is only there to be seen on the part.
void copyLook(const Object& from, Object& to, Material* look, Ghost& ghost) {
    if (const auto* view = from.get<ModelView>()) {
        auto* copy = to.add<ModelView>();
        copy->model = view->model;
        copy->material = look;
        copy->castsShadow = false;
    }
    for (const Object* child : from.allChildren()) {
        if (child->components().empty() || child->get<DetailController>() || child->get<Ghost>()) continue;
        Object* part = to.scene().create(child->name + ".ghost", &to);
        ghost.trimmings.push_back({child, part});
        copyLook(*child, *part, look, ghost);
    }
}

// How far along a leg the part leaves it by that transition.
float exitOf(const Transition& way) {
    switch (way.place) {
        case Transition::start:
            return 0;
        case Transition::lessThan:
        case Transition::moreThan:
            return way.fraction;
        default:
            return 1;
    }
}

}  // namespace

void Ghost::joinOthers(const std::vector<Ghost*>& ghosts) {
    Object* above = of->parent();
    carrier = above;
    for (Object* one = above; one; one = one->parent()) {
        const auto ghost =
            std::find_if(ghosts.begin(), ghosts.end(), [&](const Ghost* g) { return g->of == one; });
        if (ghost == ghosts.end()) continue;
        carrier = one;
        above = (*ghost)->object;
        break;
    }
    object->setParent(above);
    returnToPart();
}

void Ghost::followLook() {
    for (const auto& [trimming, copy] : trimmings) {
        copy->setActive(trimming->activeSelf());
        copy->setLocalPosition(trimming->localPosition());
        copy->setLocalRotation(trimming->localRotation());
        copy->setLocalScale(trimming->localScale());
    }
}

void Ghost::returnToPart() {
    place(of->position(), of->rotation());
}

bool Ghost::isStillCarried() const {
    return of->parent() == carrier;
}

void Ghost::put(const Legs::Spot& spot) {
    place(spot.position, of->parent()->rotation() * fromEuler(spot.angles));
}

// Whatever carries the part may itself be shown elsewhere by its ghost.
void Ghost::place(Vec3 position, Quat turn) {
    const Quat back = glm::inverse(carrier->rotation());
    object->setLocalPosition(back * (position - carrier->position()));
    object->setLocalRotation(back * turn);
}

void ClipPlayer::play(const TutorClip& clip, Material* ghostLook) {
    playing = clip;
    look = ghostLook;
    isNew = true;
    stretches.clear();
    hideGhosts();
}

void ClipPlayer::begin() {
    isNew = false;
    firstLegs.clear();
    for (const ClipMove& move : playing.moves)
        firstLegs[move.part] = move.part->way().current().number;
    rewind();
    plan();
}

bool ClipPlayer::isDone(const DetailController& part) const {
    const auto last = std::find_if(playing.moves.rbegin(), playing.moves.rend(),
                                   [&](const ClipMove& move) { return move.part == &part; });
    return last->fraction < 0 && last->leg != firstLegs.at(&part) &&
           last->leg == last->part->way().current().number;
}

void ClipPlayer::show(Object& part) {
    Ghost*& ghost = ghosts[&part];
    if (!ghost) {
        ghost = part.scene().create(part.name + ".ghost", part.parent())->add<Ghost>();
        ghost->of = &part;
        copyLook(part, *ghost->object, look, *ghost);
    }
    if (std::find(shown.begin(), shown.end(), ghost) != shown.end()) return;
    shown.push_back(ghost);
    ghost->object->setActive(true);
    const std::vector<Object*> children = part.allChildren();  // its riders' ghosts join them
    for (Object* child : children) {
        const auto* view = child->get<ModelView>();
        auto* rider = child->get<DetailController>();
        if (!rider || !child->isActive() || (view && !view->enabled)) continue;
        const bool isOff = !rider->way().isEmpty() && rider->way().current().isLoose;
        if (!isOff) show(*child);
    }
}

// Parts are put on others, and taken off them, while the clip goes on.
void ClipPlayer::showGhosts() {
    hideGhosts();
    for (const ClipMove& move : playing.moves) {
        if (!isDone(*move.part)) show(*move.part->object);
    }
    for (Object* object : playing.shownToo)
        show(*object);
    for (Ghost* ghost : shown)
        ghost->joinOthers(shown);
}

void ClipPlayer::hideGhosts() {
    for (Ghost* ghost : shown)
        ghost->object->setActive(false);
    shown.clear();
}

void ClipPlayer::plan() {
    stretches.clear();
    for (const ClipMove& move : playing.moves) {
        if (!isDone(*move.part)) add(*ghosts.at(move.part->object), move);
    }
}

void ClipPlayer::add(Ghost& ghost, const ClipMove& move) {
    const Legs& legs = move.part->way();
    const Leg* leg = &legs.current();
    Legs::Spot here{move.part->object->position(), move.part->object->localEuler()};
    // It may have been moved earlier in this clip.
    for (const Stretch& stretch : stretches) {
        if (stretch.ghost != &ghost) continue;
        here = stretch.to;
        leg = stretch.leg;
    }
    const auto go = [&](Legs::Spot to) {
        // From one pose to another it turns the short way; a turn of its own, as a screw's, is shown in full.
        if (leg->turns == Leg::none && !leg->tilts)
            to.angles += kFullTurn * glm::roundEven((here.angles - to.angles) / kFullTurn);
        const float way = glm::length(to.position - here.position) / kSlideSpeed;
        const float turn = angleBetween(fromEuler(here.angles), fromEuler(to.angles)) / kTurnSpeed;
        if (way + turn > 0)
            stretches.push_back(
                {&ghost, legs.at(move.leg), here, to, std::max(kShortest, std::max(way, turn))});
        here = to;
    };
    const std::vector<const Transition*> route = legs.route(leg->number, move.leg);
    if (route.empty() && move.fraction < 0) return;  // the user has done that already
    float entered = 0;
    for (const Transition* way : route) {
        const Leg* next = legs.at(way->to);
        if (leg->isLoose) {
            // Out of the air above the place where it goes on.
            const Object* zone = legs.zoneOf(*way)->object;
            here = {zone->position() + kAway, legs.spot(*next, 0).angles};
            go({zone->position(), here.angles});
        } else {
            go(legs.spot(*leg, exitOf(*way)));
        }
        leg = next;
        // It enters the next leg at the end that is nearer.
        if (way->placedAt >= 0) {
            entered = way->placedAt;
        } else if (!next->isLoose) {
            const auto distance = [&](float fraction) {
                const Legs::Spot spot = legs.spot(*next, fraction);
                return glm::length(spot.position - here.position) +
                       angleBetween(fromEuler(spot.angles), fromEuler(here.angles)) / 360;
            };
            entered = distance(0) <= distance(1) ? 0.0f : 1.0f;
        }
    }
    if (leg->isLoose) {
        go({here.position + kAway, legs.spot(*leg, 0).angles});
    } else {
        go(legs.spot(*leg, move.fraction >= 0 ? move.fraction : 1 - std::round(entered)));
    }
}

void ClipPlayer::rewind() {
    running = 0;
    elapsed = 0;
    showGhosts();
}

void ClipPlayer::step() {
    if (isNew) begin();
    for (Ghost* ghost : shown) {
        ghost->followLook();
        const bool isMoved =
            std::ranges::any_of(stretches, [&](const Stretch& s) { return s.ghost == ghost; });
        if (!isMoved && ghost->isStillCarried()) ghost->returnToPart();
    }
    // The user may have got further, or have moved what the parts are to go on.
    const std::vector<Stretch> before = stretches;
    plan();
    const bool isSame = std::ranges::equal(before, stretches, [](const Stretch& one, const Stretch& other) {
        return one.ghost == other.ghost && glm::length(one.to.position - other.to.position) < kMoved;
    });
    if (!isSame) rewind();
    if (stretches.empty()) return;
    elapsed += kFrameTime;
    if (running == stretches.size()) {
        if (elapsed > kRest) rewind();
        return;
    }
    const Stretch& now = stretches[running];
    const float done = std::min(elapsed / now.seconds, 1.0f);
    const float eased = done * done * (3 - 2 * done);
    now.ghost->put({glm::mix(now.from.position, now.to.position, eased),
                    glm::mix(now.from.angles, now.to.angles, eased)});
    if (done < 1) return;
    ++running;
    elapsed = 0;
}
