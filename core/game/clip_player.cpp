/*
 * Shows a clip by ghosts, copies of the parts' looks, without moving the parts. Each step asks
 * `progress` what is left to do, plans that as stretches from where the real parts are, and begins
 * again only if the plan leads elsewhere than the running one. beginStretch sets the time and the
 * offset for the stretch at `running`, and poseOf reads them. Poses are worked out from the real
 * parts, and shownOn carries them over to the ghosts of what those ride on.
 */
#include "core/game/clip_player.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/input/camera_controller.h"
#include "core/mechanisms/followers/coil.h"
#include "core/parts/loose_parts.h"
#include "engine/scene/model_view.h"
#include "engine/scene/scene.h"
#include "engine/scene/sight.h"

namespace {

constexpr float kSlideSpeed = 0.9f;  // units for each second
constexpr float kCarrySpeed = 2.2f;
constexpr float kTurnSpeed = 90;
constexpr float kHalfTurn = 180;    // a screw turns faster, so that nobody has to wait for it
constexpr float kShortest = 0.35f;  // seconds
constexpr float kSprung = 5;        // times as fast: nobody takes it for a push
constexpr float kJerk = 2;          // ... and as far, where a part comes off only so
constexpr float kRest = 0.9f;       // before the clip begins again
constexpr float kPicksUp = 0.5f;    // so long it stays on a part that is then carried: that shows which one
const Vec3 kOver(0, 0.35f, 0);      // so high a part is carried over what lies in between
constexpr float kPushed = 0.12f;    // units
constexpr float kOnwards = 0.25f;   // so far what has come off goes on: a hand doesn't stop right there
constexpr float kSeen = 0.01f;      // a shorter way is none
constexpr float kNoticed = 0.06f;   // ... and a longer one is seen at a glance
constexpr float kMoved = 0.05f;     // a stretch that ends so much further along its leg is another one

// With everything that is only there to be seen on the part.
void copyLook(const Object& from, Object& to, Material* look, Ghost& ghost) {
    if (const auto* view = from.get<ModelView>()) {
        auto* copy = to.add<ModelView>();
        copy->model = view->model;
        copy->material = look;
        copy->castsShadow = false;
    }
    for (const Object* child : from.allChildren()) {
        // A child that is a part itself gets a ghost of its own in show, so it is left out here
        // with all that hangs on it.
        if (child->components().empty() || child->get<DetailController>()) continue;
        Object* part = to.scene().create(child->name + ".ghost", &to);
        ghost.trimmings.push_back({child, part});
        copyLook(*child, *part, look, ghost);
    }
}

// The pointers lead into the given vector and hold only as long as that isn't replaced. That is
// why play and leadFirst renew or clear the lists made from it.
std::vector<const ClipMove*> pointersTo(const std::vector<ClipMove>& moves) {
    std::vector<const ClipMove*> all;
    for (const ClipMove& move : moves)
        all.push_back(&move);
    return all;
}

const DetailController& partOf(const Ghost& ghost) {
    return *ghost.of->get<DetailController>();
}

// On its way that move takes the part to where the other one ends.
bool leadsOver(const ClipMove& move, const ClipMove& other) {
    if (move.part != other.part) return false;
    const Legs& legs = move.part->way();
    // Both ways are planned from where the part is now. An empty one means that the other move has
    // nowhere to go, and then nothing leads over its end.
    const std::vector<Legs::Place> before = legs.wayTo(legs.place(), other.leg, other.fraction);
    return std::ranges::any_of(legs.wayTo(legs.place(), move.leg, move.fraction), [&](Legs::Place place) {
        return !before.empty() && place.leg == before.back().leg && place.fraction == before.back().fraction;
    });
}

}  // namespace

bool ClipPlayer::Stretch::leadsWhere(const Stretch& other) const {
    // `from` is left out on purpose: it changes while a user moves the part, and the clip would
    // begin again with each step of that.
    return ghost == other.ghost && kind == other.kind && leg == other.leg && std::abs(to - other.to) < kMoved;
}

bool ClipPlayer::Stretch::leadsBackOver(const Stretch& other) const {
    if (kind != along || other.kind != along) return false;
    const Legs& legs = partOf(*ghost).way();
    const auto moved = [&](const Stretch& one) {
        const Legs::Spot begin = legs.spot(*one.leg, one.from), end = legs.spot(*one.leg, one.to);
        return Legs::Spot{end.position - begin.position, end.angles - begin.angles};
    };
    const Legs::Spot own = moved(*this), its = moved(other);
    // Opposite ways have a negative product: out by p and back by -p gives less than 0. Ways at
    // right angles, or of no length, don't count as back.
    return glm::dot(own.position, its.position) < 0 || glm::dot(own.angles, its.angles) < 0;
}

void ClipPlayer::play(const TutorClip& clip, Material* ghostLook) {
    playing = clip;
    look = ghostLook;
    // Nothing is planned here. The next step does that, and begins from the start even if the new
    // plan looks like the old one.
    isNew = true;
    detour = {};
    progress.begin(playing);
    clipMoves.clear();
    shownMoves.clear();
    stretches.clear();
    hideGhosts();
}

void ClipPlayer::leadFirst(TutorClip first) {
    detour = std::move(first);
    // The old shownMoves may point into the detour that was just replaced, so they are set at once
    // and not in the next step.
    shownMoves = detour.moves.empty() ? clipMoves : pointersTo(detour.moves);
}

Ghost* ClipPlayer::ghostOf(Object& part) {
    // A reference to the entry in the map, so that what is made below is kept there. A part gets
    // its ghost once, hidden at first, and has the same one from then on.
    Ghost*& ghost = ghosts[&part];
    if (!ghost) {
        ghost = part.scene().create(part.name + ".ghost")->add<Ghost>();
        ghost->object->setActive(false);
        ghost->of = &part;
        copyLook(part, *ghost->object, look, *ghost);
    }
    return ghost;
}

void ClipPlayer::show(Object& part) {
    Ghost* ghost = ghostOf(part);
    // A part can be reached by several stretches, and as the rider of another part, but is listed
    // once.
    if (std::ranges::count(shown, ghost) > 0) return;
    shown.push_back(ghost);
    ghost->object->setActive(true);
    for (Object* child : part.allChildren()) {
        const auto* view = child->get<ModelView>();
        auto* rider = child->get<DetailController>();
        if (!rider || !child->isActive() || (view && !view->enabled)) continue;
        // What has slid out of a part that lies loose goes back in as that is picked up.
        if (!isLoose(*rider) && !rider->hangsOut()) show(*child);
    }
}

// Null for a part whose ghost exists but isn't on show now, which ghostOf wouldn't tell.
const Ghost* ClipPlayer::shownFor(const Object* part) const {
    const auto ghost = std::ranges::find(shown, part, [](const Ghost* one) { return one->of; });
    return ghost == shown.end() ? nullptr : *ghost;
}

void ClipPlayer::hideGhosts() {
    for (Ghost* ghost : shown) {
        ghost->object->setActive(false);
        ghost->ledBy = nullptr;
    }
    shown.clear();
}

// Moves nothing: `places` starts with the real place of each part and is then led on by go, so a
// later move begins where an earlier one ended. Parts that aren't held or staying are let go right
// after their move, held ones after all moves.
std::vector<ClipPlayer::Stretch> ClipPlayer::planned(const std::vector<const ClipMove*>& moves) {
    std::vector<Stretch> plan;
    std::map<const DetailController*, Legs::Place> places;  // where the moves so far leave the parts
    const auto go = [&](const DetailController& part, const std::vector<Legs::Place>& ahead, bool isLed) {
        Ghost* ghost = ghostOf(*part.object);
        Legs::Place& here = places.at(&part);
        // The last place that a stretch has shown. It falls behind `here` while legs change
        // without a stretch, and the one added after the loop measures from it.
        Legs::Place seen = here;
        // What comes off goes on, and is seen anyway.
        isLed = isLed && !ahead.empty() && !ahead.back().leg->isLoose;
        bool isShown = true;  // on the leg where it is
        for (const Legs::Place& next : ahead) {
            if (next.leg->isLoose) {
                if (!here.leg->isLoose) {
                    plan.push_back({Stretch::away, ghost, here.leg, here.fraction, here.fraction});
                    // Worked out from the finished stretch, so it can be set only once that is in
                    // the plan.
                    plan.back().share = shareInTheOpen(plan.back());
                }
                isShown = true;
            } else if (here.leg->isLoose) {
                // Begins and ends at the same fraction: the way there from the hand's side is the
                // offset that beginStretch finds and poseOf lets shrink.
                plan.push_back({Stretch::into, ghost, next.leg, next.fraction, next.fraction});
                isShown = true;
            } else if (here.leg != next.leg) {
                isShown = false;
                if (const Vec3 push = unseenPush(part.way(), here, next); push != Vec3(0))
                    plan.push_back({Stretch::pushed, ghost, here.leg, here.fraction, here.fraction, push});
            } else if (next.fraction == Legs::kAtRest) {
                // A stretch of no length at the place of rest, to which the ghost glides from
                // wherever it was.
                plan.push_back({Stretch::along, ghost, next.leg, next.fraction, next.fraction});
                isShown = true;
            } else if (here.fraction != next.fraction) {
                const Vec3 push = isLed ? lengthened(ghost, here, next) : Vec3(0);
                plan.push_back({Stretch::along, ghost, next.leg, here.fraction, next.fraction, push});
                isShown = true;
            }
            here = next;
            if (isShown) seen = here;
        }
        // The last change of leg has had no stretch yet. This one has no length of its own either,
        // and the ghost glides to it.
        if (!isShown) {
            const Vec3 push = isLed ? lengthened(ghost, seen, here) : Vec3(0);
            plan.push_back({Stretch::along, ghost, here.leg, here.fraction, here.fraction, push});
        }
    };
    const auto letGo = [&](const DetailController& part) {
        const bool isDrawn = !part.way().current().isLoose;
        // Searched from the end, for the latest stretch of this part; others may have been planned
        // since.
        const auto drawn =
            std::ranges::find(plan.rbegin(), plan.rend(), ghostOf(*part.object), &Stretch::ghost);
        // A copy, because go adds to the plan, and that may move its elements.
        const std::optional<Stretch> before = drawn == plan.rend() ? std::nullopt : std::optional(*drawn);
        const size_t first = plan.size();
        go(part, part.way().wayToRest(places.at(&part), isDrawn), isDrawn);
        for (size_t i = first; i < plan.size(); ++i) {
            // Only a way back over the last one is a spring's work. A part that goes on in the
            // same direction after it is let go keeps its usual pace.
            plan[i].isSprung = isDrawn && before && plan[i].leadsBackOver(*before);
            if (plan[i].isSprung) plan[i].push = Vec3(0);
        }
    };
    for (const ClipMove* move : moves) {
        const DetailController& part = *move->part;
        // Takes the real place the first time a part comes up and leaves the planned one alone
        // after that. It is a copy, as go changes the entry.
        const Legs::Place here = places.try_emplace(&part, part.way().place()).first->second;
        go(part, part.way().wayTo(here, move->leg, move->fraction), true);
        // Such a turn happens on the spot, at the place the move has reached, and the part isn't
        // let go after it here.
        if (move->turnedOn != Vec3(0)) {
            const Legs::Place& end = places.at(&part);
            plan.push_back({Stretch::pushed, ghostOf(*part.object), end.leg, end.fraction, end.fraction,
                            Vec3(0), move->turnedOn});
            continue;
        }
        if (!move->isHeld && !move->stays) letGo(part);
    }
    for (const ClipMove* move : moves) {
        if (move->isHeld) letGo(*move->part);
    }
    return plan;
}

bool ClipPlayer::isAnySeen(const std::vector<Stretch>& plan, float least) const {
    return std::ranges::any_of(plan, [&](const Stretch& stretch) {
        const Object& part = *stretch.ghost->of;
        const Pose now = shownOn(part.parent(), {part.position(), part.rotation()});
        // Looks at both ends, because a stretch may begin away from the part and end on it. More
        // than one degree of turn counts, too, whatever `least` is. An empty plan shows nothing.
        return std::ranges::any_of(std::array{0.0f, 1.0f}, [&](float done) {
            const Pose pose = poseOn(stretch, done);
            return glm::distance(now.place, pose.place) > least || angleBetween(now.turn, pose.turn) > 1;
        });
    });
}

std::vector<ClipPlayer::Stretch> ClipPlayer::plannedTogether(const std::vector<const ClipMove*>& moves) {
    // With two different parts the first is shown alone for as long as it has anything to show.
    // After that both are planned together.
    if (moves.size() > 1 && moves[0]->part != moves[1]->part) {
        const std::vector<Stretch> first = planned({moves[0]});
        if (isAnySeen(first, kSeen)) return first;
    }
    return planned(moves);
}

std::vector<ClipPlayer::Stretch> ClipPlayer::pushed(const ClipMove& move) {
    const Legs& legs = move.part->way();
    const Legs::Place here = legs.place();
    // Only the first transition matters: the part is to be pushed off the leg on which it is now.
    // Without a route or a push, or if it lies loose, there is nothing to show.
    const std::vector<const Transition*> route = legs.route(here.leg->number, move.leg);
    const Vec3 push = route.empty() ? Vec3(0) : legs.pushFor(*route.front());
    if (push == Vec3(0) || here.leg->isLoose) return {};
    return {{Stretch::pushed, ghostOf(*move.part->object), here.leg, here.fraction, here.fraction,
             normalised(push)}};
}

std::vector<ClipPlayer::Stretch> ClipPlayer::plannedNext() {
    const std::vector<const ClipMove*> left = progress.left();
    std::vector<Stretch> plan;
    shownMoves.clear();
    // Goes through the moves action by action, up to the first move that isn't held, and stops at
    // the first action that shows something. Of a held, b, c it tries a with b, then c.
    for (auto begin = left.begin(); !isAnySeen(plan, kSeen) && begin != left.end();) {
        const auto last = std::find_if(begin, left.end(), [](const ClipMove* move) { return !move->isHeld; });
        const auto end = last == left.end() ? last : last + 1;
        shownMoves.assign(begin, end);
        plan = plannedTogether(shownMoves);
        const bool isShort = end != left.end() && !isAnySeen(plan, kNoticed);
        // What is hardly noticed is dropped if the next move passes its end anyway. The loop then
        // goes on, since an empty plan shows nothing.
        if (isShort && leadsOver(**end, *shownMoves.back())) plan.clear();
        begin = end;
    }
    // Kept apart from shownMoves, which a detour may replace below.
    clipMoves = shownMoves;
    // Nothing that is left would be seen to move, so the first of it is at least pushed.
    if (!isAnySeen(plan, kSeen) && !left.empty()) {
        plan = pushed(*left.front());
        if (!plan.empty()) clipMoves = shownMoves = {left.front()};
    }
    if (detour.moves.empty()) return plan;
    const std::vector<const ClipMove*> first = pointersTo(detour.moves);
    std::vector<Stretch> before = plannedTogether(first);
    // Nobody sees a small catch go in: what it frees is shown, and a hand takes that by it.
    if (!isAnySeen(before, kSeen) && !detour.moves.front().part->isCatch())
        before = pushed(detour.moves.front());
    // A detour that shows nothing gives way to the clip's own plan, which is why that was made
    // first.
    if (!isAnySeen(before, kSeen)) return plan;
    shownMoves = first;
    return before;
}

void ClipPlayer::showWholePulls(std::vector<Stretch>& plan) const {
    for (size_t i = 1; i < plan.size(); ++i) {
        Stretch& pull = plan[i - 1];
        // The user has drawn the part most of the way, or at least begun, and on being let go it
        // would spring back.
        const bool isPull = plan[i].isSprung && plan[i].ghost == pull.ghost && pull.leg->turns == Leg::none &&
                            pull.from > 0 && pull.from < pull.to;
        // On a straight leg 0.5 long, a pull from 0.95 to 1 is 0.025, below kNoticed. It is shown
        // from 0 instead, and the spring's stretch after it is dropped.
        if (!isPull || glm::distance(poseOn(pull, 0).place, poseOn(pull, 1).place) > kNoticed) continue;
        pull.from = 0;
        pull.isWhole = true;
        plan.erase(plan.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

void ClipPlayer::rewind() {
    hideGhosts();
    // Parts are put on others, and taken off them, while the clip goes on.
    for (const Stretch& stretch : stretches)
        show(*stretch.ghost->of);
    for (const ShownToo& also : playing.shownToo) {
        // Without its leader on show there is nothing for it to go along with.
        if (also.ledBy && !shownFor(also.ledBy)) continue;
        show(*also.object);
        ghostOf(*also.object)->ledBy = also.ledBy;
    }
    // Only now, with all ghosts listed, can the first stretch be begun: its poses are found by way
    // of the ghosts on show.
    running = 0;
    beginStretch();
}

ClipPlayer::Pose ClipPlayer::foundAside(const Stretch& next) const {
    const Pose before = poseAfter(*next.ghost, running);
    const Pose first = poseOn(next, 0);
    // The turn is measured from the first pose and goes on its right side, as poseOf applies it:
    // first.turn times this gives the turn that the ghost had before.
    return {before.place - first.place, glm::inverse(first.turn) * before.turn};
}

void ClipPlayer::beginStretch() {
    elapsed = 0;
    // After the last stretch `elapsed` counts the rest before the clip begins again.
    if (running == stretches.size()) return;
    const Stretch& next = stretches[running];
    const Pose first = poseOn(next, 0);
    const Pose last = poseOn(next, 1);
    // A whole pull starts at its own beginning at once; gliding back there first would look like a
    // move.
    aside = next.isWhole ? Pose{Vec3(0), kNoRotation} : foundAside(next);
    const Legs& legs = partOf(*next.ghost).way();
    const Vec3 turned = legs.spot(*next.leg, next.to).angles - legs.spot(*next.leg, next.from).angles;
    // A screw that turns by 720 degrees counts as 180 and takes 2 seconds.
    const float turn = std::min(glm::length(turned), kHalfTurn) + glm::length(next.turnedOn) +
                       angleBetween(aside.turn, kNoRotation);
    const float distance = glm::distance(first.place, last.place) + glm::length(aside.place);
    const float speed = next.isCarried() ? kCarrySpeed : kSlideSpeed;
    const bool isSeen = distance > kSeen || turn > 1;
    // A slide of 0.45 units takes 0.5 seconds; one of 0.09 would take 0.1 and is stretched to
    // 0.35. With nothing to see it takes no time.
    seconds = isSeen ? std::max({kShortest, turn / kTurnSpeed, distance / speed}) : 0;
    if (next.isSprung) seconds /= kSprung;
    if (next.kind == Stretch::away && partOf(*next.ghost).comesOffWithAJerk()) seconds /= kJerk;
    // Until then it has stood still.
    if (isSeen && next.isCarried()) elapsed = -kPicksUp;
}

ClipPlayer::Pose ClipPlayer::shownOn(const Object* carrier, const Pose& real) const {
    // The nearest carrier with a ghost on show decides. poseOf asks here again for that ghost's
    // own carrier, so a chain of riders is followed upwards.
    for (const Object* one = carrier; one; one = one->parent()) {
        const Ghost* ghost = shownFor(one);
        if (!ghost) continue;
        const Pose seen = poseOf(*ghost);
        const Quat turn = seen.turn * glm::inverse(one->rotation());
        // Keeps the place on the carrier: if that is really at 0 and its ghost at 0.2, a part at
        // 0.1 is shown at 0.3.
        return {seen.place + turn * (real.place - one->position()), turn * real.turn};
    }
    return real;
}

Vec3 ClipPlayer::unseenPush(const Legs& legs, Legs::Place from, Legs::Place to) {
    const std::vector<const Transition*> route = legs.route(from.leg->number, to.leg->number);
    if (route.size() != 1 || route.front()->pushes.empty() || from.leg->turns != Leg::none ||
        to.leg->turns != Leg::none)
        return Vec3(0);
    const float moved =
        glm::distance(legs.spot(*from.leg, from.fraction).position, legs.spot(*to.leg, to.fraction).position);
    const bool isSame = moved < kSeen && from.leg->path && to.leg->path && from.leg->path() == to.leg->path();
    // Two legs at one place on the same path look alike, so the change between them is shown by
    // its push. In other cases the result is zero, and no stretch is made for it.
    return isSame ? normalised(legs.pushFor(*route.front())) : Vec3(0);
}

Vec3 ClipPlayer::lengthened(Ghost* ghost, Legs::Place from, Legs::Place to) const {
    // Less than half of a leg is left as short as it is; a change of leg, or half and more, may be
    // lengthened.
    if (from.leg == to.leg && std::abs(to.fraction - from.fraction) < 0.5f) return Vec3(0);
    const DetailController& part = partOf(*ghost);
    const auto poseAt = [&](Legs::Place place) {
        return poseOn({Stretch::along, ghost, place.leg, place.fraction, place.fraction}, 1);
    };
    const Pose begin = poseAt(from), end = poseAt(to);
    const auto seen = [](Vec3 direction) { return glm::length(Vec2(direction.x, direction.z)); };
    Vec3 direction = end.place - begin.place;  // of what goes farthest of it
    const bool isTurned = angleBetween(begin.turn, end.turn) > 1;
    if (!isTurned && direction == Vec3(0)) return Vec3(0);
    // A part that turns may hardly move at its own place, so the corner that goes farthest in the
    // picture is taken.
    for (const Vec3 corner : solidBounds(*part.object).corners()) {
        const Vec3 point = glm::inverse(part.object->rotation()) * (corner - part.object->position());
        const Vec3 its = end.place + end.turn * point - begin.place - begin.turn * point;
        if (seen(its) > seen(direction)) direction = its;
    }
    if (seen(direction) > kNoticed / 2) return Vec3(0);
    // What is pressed in pales. Anything else that sinks or rises would only seem to stand still.
    const bool sinks = isTurned ? seen(direction) < kSeen : direction.y < -seen(direction) && part.isCatch();
    // Fills the way up to kNoticed: for 0.02 seen it gives 0.04 / 0.12 = 0.33, which poseOn
    // multiplies by kPushed again, so 0.06 is seen in all.
    return (sinks ? -kUp : DetailController::seenWay(direction)) * (kNoticed - seen(direction)) / kPushed;
}

Vec3 ClipPlayer::wayOff(const DetailController& part, Legs::Place from) {
    const Legs& legs = part.way();
    const auto& transitions = legs.transitions();
    // The push of the first transition from here to a loose leg tells the direction, if there is
    // one.
    const auto out = std::ranges::find_if(transitions, [&](const Transition& transition) {
        return transition.from == from.leg->number && legs.at(transition.to)->isLoose;
    });
    Vec3 direction = normalised(out == transitions.end() ? Vec3(0) : legs.pushFor(*out));
    // Without a push it leaves by the nearer end of its path: backwards below the middle, forwards
    // from there on.
    if (direction == Vec3(0)) {
        // As its path leads; from a turn it is lifted.
        const Vec3 along = legs.spot(*from.leg, 1).position - legs.spot(*from.leg, 0).position;
        direction = along == Vec3(0) ? kUp : normalised(along) * (from.fraction < 0.5f ? -1.0f : 1.0f);
    }
    // From above nobody sees it rise; a hand draws it away from the user.
    const Vec3 seen = DetailController::seenWay(direction);
    // The height stays as it was found; only the way over the table is taken from seenWay.
    return Vec3(seen.x, direction.y, seen.z) * kOnwards * (part.comesOffWithAJerk() ? kJerk : 1);
}

float ClipPlayer::shareInTheOpen(const Stretch& away) const {
    constexpr float kLeast = 0.6f;  // behind widgets: a hand that follows it takes the part off
    constexpr float kLess = 0.2f;
    constexpr float kSeenGoing = 0.4f;
    const Object& part = *away.ghost->of;
    const auto* view = part.scene().findOne<CameraController>();
    const Box now = part.scene().sight().boundsOf(part);
    const auto boundsAt = [&](float done) {
        const Pose pose = poseOn(away, done);
        Box there;
        for (const Vec3 corner : now.corners())
            there.add(pose.place + pose.turn * glm::inverse(part.rotation()) * (corner - part.position()));
        return there;
    };
    // Without a camera, without a size, or if it starts out of the picture, there is nothing to go
    // by, and it goes the whole way.
    if (!view || now.isEmpty() || !view->isInPicture(boundsAt(0))) return 1;
    float share = 1;
    // Tries the whole way, then 0.8, and settles for 0.6 whether that is in the open or not. If it
    // would leave the picture even there, 0.4 is taken.
    while (share > kLeast && !view->isInTheOpen(boundsAt(share)))
        share -= kLess;
    return view->isInPicture(boundsAt(share)) ? share : kSeenGoing;
}

ClipPlayer::Pose ClipPlayer::poseOn(const Stretch& stretch, float done) const {
    const DetailController& part = partOf(*stretch.ghost);
    const Leg& leg = *stretch.leg;
    // Turns about its own axes at its real place; the leg isn't asked.
    if (stretch.turnedOn != Vec3(0))
        return shownOn(part.object->parent(), {part.object->position(),
                                               part.object->rotation() * fromEuler(stretch.turnedOn * done)});
    Legs::Spot spot = part.way().spot(leg, glm::mix(stretch.from, stretch.to, done));
    if (stretch.kind == Stretch::away)
        spot.position += wayOff(part, {stretch.leg, stretch.from}) * done * stretch.share;
    spot.position += stretch.push * kPushed * done;
    const Object* carrier = part.carrierOn(leg);
    // The place follows what the pivot or the path is fixed to, the turn follows what carries the
    // part. These can be two objects with ghosts of their own, so the pose is put together from
    // two calls.
    const Object* ground = leg.pivot ? (*leg.pivot)->parent() : leg.path ? leg.path()->parent() : carrier;
    Pose pose = shownOn(ground, {spot.position, kNoRotation});
    pose.turn = shownOn(carrier, {spot.position, carrier->rotation() * fromEuler(spot.angles)}).turn;
    return pose;
}

ClipPlayer::Pose ClipPlayer::poseAfter(const Ghost& ghost, size_t count) const {
    // Looks back from there for the last stretch that moved this ghost. If none did, it is where
    // its real part is, on the ghost of its leader or its carrier.
    for (size_t i = count; i > 0; --i) {
        if (stretches[i - 1].ghost == &ghost) return poseOn(stretches[i - 1], 1);
    }
    const Object* carrier = ghost.ledBy ? ghost.ledBy : ghost.of->parent();
    return shownOn(carrier, {ghost.of->position() + leftBehind(ghost), ghost.of->rotation()});
}

Vec3 ClipPlayer::leftBehind(const Ghost& ghost) const {
    const Ghost* carrier = shownFor(ghost.of->parent());
    if (!carrier) return Vec3(0);
    // The running stretch counts as well, as far as it has come; earlier ones count in full. At
    // the end there is no running one, hence the bound.
    for (size_t i = std::min(running + 1, stretches.size()); i > 0; --i) {
        const Stretch& stretch = stretches[i - 1];
        if (stretch.ghost != carrier || stretch.kind != Stretch::along) continue;
        const float done = i - 1 == running ? shareShown() : 1;
        const float there = glm::mix(stretch.from, stretch.to, done);
        // A fraction below 0 is taken as the beginning of the leg.
        return partOf(ghost).leftBehindOn(stretch.leg->number, std::max(there, 0.0f));
    }
    return Vec3(0);
}

float ClipPlayer::shareShown() const {
    // Still 0 while a part is being picked up, as `elapsed` is negative then. A stretch of no time
    // is done at once, without a division by 0.
    const float done = elapsed < seconds ? std::max(elapsed, 0.0f) / seconds : 1;
    // Starts and ends gently: a quarter of the time gives 0.16 of the way, half of it gives 0.5.
    return done * done * (3 - 2 * done);
}

ClipPlayer::Pose ClipPlayer::poseOf(const Ghost& ghost) const {
    if (isAtEnd() || stretches[running].ghost != &ghost) return poseAfter(ghost, running);
    const Stretch& now = stretches[running];
    const float eased = shareShown();
    Pose pose = poseOn(now, eased);
    // The offset shrinks to nothing, so the ghost starts where it stood and ends right on its
    // pose. What is carried also rises by 4 * t * (1 - t) of kOver: nothing at both ends, all of
    // it halfway.
    pose.place += aside.place * (1 - eased);
    pose.turn = pose.turn * slerpClamped(aside.turn, kNoRotation, eased);
    // Over whatever lies in between.
    if (now.isCarried()) pose.place += kOver * (4 * eased * (1 - eased));
    return pose;
}

void ClipPlayer::pressSprings() const {
    const auto placeOf = [this](const Object& thing) {
        // The search begins with the thing itself, so an end that is a part of its own counts as
        // shown where its ghost is.
        return shownOn(&thing, {thing.position(), kNoRotation}).place;
    };
    for (const Ghost* ghost : shown) {
        for (const auto& [trimming, copy] : ghost->trimmings) {
            const auto* spring = trimming->get<Coil>();
            if (!spring) continue;
            // A coil without a start stays where it sits on the ghost.
            if (spring->start) copy->setPosition(placeOf(*spring->start));
            spring->stretch(*copy, placeOf(*spring->end));
        }
    }
}

void ClipPlayer::step() {
    if (isNew) progress.begin(playing);
    // Comes before the planning, which asks `progress` for what is left.
    progress.watch();
    // The user may have got further.
    std::vector<Stretch> plan = plannedNext();
    // Done before the comparison, because `stretches` holds plans that have been through it.
    showWholePulls(plan);
    const auto isSame = [](const Stretch& one, const Stretch& other) { return one.leadsWhere(other); };
    // If the plan leads to the same places the old stretches stay, with their old beginnings, and
    // the clip runs on undisturbed.
    if (isNew || !std::ranges::equal(plan, stretches, isSame)) {
        stretches = std::move(plan);
        rewind();
    }
    isNew = false;
    // What glides to where it will lie is picked up there.
    if (!isAtEnd() && stretches[running].isCarried() && partOf(*stretches[running].ghost).isLanding() &&
        glm::distance(foundAside(stretches[running]).place, aside.place) > kSeen)
        beginStretch();
    elapsed += kFrameTime;
    if (isAtEnd() && elapsed > kRest) rewind();
    // At most one stretch ends in a step, even if the next takes no time.
    if (!isAtEnd() && elapsed >= seconds) {
        ++running;
        beginStretch();
    }
    for (Ghost* ghost : shown) {
        // Worked out from the real parts and not from other ghosts' objects, so the order of the
        // ghosts doesn't matter.
        const Pose pose = poseOf(*ghost);
        ghost->object->setPosition(pose.place);
        ghost->object->setRotation(pose.turn);
        ghost->followLook();
    }
    // Last, because the copies of the coils hang on the ghosts and would be carried off by moving
    // those.
    pressSprings();
}
