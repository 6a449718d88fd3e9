// How a part moves by its table.
#include "core/parts/legs.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "core/game/game_controller.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"

namespace {

// How far beside another place one is seen.
float seenBeside(Vec3 place, Vec3 one, const Camera& eye) {
    const Ray look = eye.rayThrough(Vec2(eye.toScreen(one)));
    return glm::length(glm::cross(place - look.origin, look.direction));
}

constexpr float kGlideSpeed = 4;  // units for each second, where no spring drives it

// Let go so near to an end of that path a part goes there by itself, as a share of the path.
float nearlyThere(const Object& path) {
    constexpr float kNear = 15;  // mm; of a long way its last tenth, of a short one no more than a third
    constexpr float kLeastShare = 0.1f;
    constexpr float kMostShare = 1.0f / 3;
    const float length = glm::distance(path.position(), path.child(0)->position());
    return glm::clamp(kNear / path.scene().scale / length, kLeastShare, kMostShare);
}

}  // namespace

void Legs::enter(int number) {
    const bool hasTurned = current().turns != Leg::none;
    // A hand that leads it on from there doesn't want it home.
    if (now == first() && !current().isLoose && !current().fallsHome)
        hand.notice({.isHeld = part.isInHand(), .isHome = true});
    hand.goOver(part.isInHand(), current().isLoose, at(number)->isLoose);
    cameOffAt = part.object->position();
    const Object* path = current().path ? current().path() : nullptr;
    leaving = nullptr;
    goesTo = 0;
    cameFrom = now;
    now = number;
    if (current().carrier) part.object->setParent(current().carrier);
    if (current().path) part.moveBoundsObj = current().path();
    if (current().pivot) part.object->setPosition((*current().pivot)->position());
    if (current().isLoose) clicksAtStart = clicksAtEnd = true;
    if (part.touchedDown && !hasTurned && current().turns != Leg::none) part.holdAnew();
    const bool isSamePath = path && current().path && current().path() == path;
    if (!isSamePath || !part.touchedDown) takenFrom = progress();
    hasJustCome = part.touchedDown;
    hasComeAt = progress();
}

void Legs::begin(int number, float fraction) {
    enter(number);
    const Leg& leg = current();
    hand.forget();
    part.moveDelta = Vec3(0);
    clicksAtStart = clicksAtEnd = false;
    if (leg.isLoose) return;
    part.object->setPosition(spot(leg, fraction).position);
    part.object->setLocalEuler(entryPose(leg, fraction));
}

Vec3 Legs::poseOf(const Leg& leg) const {
    // A loose part comes to the weapon as it is carried.
    const Leg& here = *at(now);
    return leg.held ? *leg.held : here.isLoose && here.held ? *here.held : part.object->localEuler();
}

const Spring* Legs::acting(const std::vector<Spring>& springs) const {
    for (const Spring& spring : springs) {
        if (spring.mayAct()) return &spring;
    }
    return nullptr;
}

void Legs::act(const Spring& spring) {
    const float step = std::abs(spring.speed) * kFrameTime * (spring.isSlowed ? part.game->TimeScale : 1);
    if (spring.angles) return part.SpringRotate(step, *spring.angles);
    const Object* path = part.moveBoundsObj;
    const Vec3 way = normalised(part.alongPath(path));
    const float done = clamp01(spring.speed < 0 ? 1 - progress() : progress());
    part.springMove(way * std::copysign(glm::mix(step, step * spring.relaxed, done), spring.speed),
                    poseOf(current()));
}

const Transition* Legs::wayHome() const {
    if (!hand.isPutOn() || now == first() || (current().turns != Leg::none && !current().fallsHome))
        return nullptr;
    const std::vector<const Transition*> home = route(now, first());
    const bool comesOffFirst =
        std::ranges::any_of(home, [this](const Transition* way) { return at(way->to)->isLoose; });
    if (home.empty() || comesOffFirst) return nullptr;
    return home.front()->leadsFromAnEnd() && isAllowed(*home.front()) ? home.front() : nullptr;
}

const Transition* Legs::wayOut(Place from) const {
    const Leg& leg = *from.leg;
    const Object* path = leg.turns == Leg::none && !leg.isLoose && leg.path ? leg.path() : nullptr;
    if (!path || !path->child(0)) return nullptr;
    const float share = nearlyThere(*path);
    const auto isNearlyOut = [&](const Transition& way) {
        if (way.from != leg.number || !at(way.to)->isLoose || !way.leadsFromAnEnd()) return false;
        const bool isAside = !way.pushes.empty() || way.hold == Transition::onlyFree || way.isOnRelease;
        const float left = std::abs(exitOf(way, from.fraction) - from.fraction);
        return !isAside && left < share && isAllowed(way);
    };
    const auto found = std::ranges::find_if(ways, isNearlyOut);
    return found == ways.end() ? nullptr : &*found;
}

int Legs::nearlyDrawnTo() const {
    constexpr float kDrawn = 0.3f;
    constexpr float kFelt = 0.1f;  // it need not go far where it was near already
    constexpr float kStays = 0.99f;
    const Leg& leg = current();
    const Object* path = leg.turns == Leg::none && !leg.isLoose && leg.path ? leg.path() : nullptr;
    const bool isPushedBack = leg.pusher && restOn({&leg, 1}) < kStays;
    const bool isMovedByOthers = acting(leg.freeSprings) || (leg.driver && leg.isDriven()) || isPushedBack;
    if (!path || !path->child(0) || isMovedByOthers) return 0;
    const float drawn = progress() - takenFrom;
    const float left = drawn > 0 ? 1 - progress() : progress();
    const bool isMeant = std::abs(drawn) > kDrawn || (std::abs(drawn) > kFelt && std::abs(drawn) > 2 * left);
    if (!isMeant || left > nearlyThere(*path)) return 0;
    // A spring that acts there has its own say on how near is near enough.
    const Imagining isThere(*this, {&leg, drawn > 0 ? 1.0f : 0.0f});
    return acting(leg.freeSprings) ? 0 : drawn > 0 ? 1 : -1;
}

const Transition* Legs::wayTurned() const {
    constexpr float kNear = 0.1f;
    constexpr float kTurned = 0.5f;
    if (current().turns == Leg::none || !comesOff()) return nullptr;
    const auto isNearlyThere = [&](const Transition& way) {
        if (way.from != now || !way.leadsFromAnEnd()) return false;
        const bool isAside =
            !way.pushes.empty() || way.hold == Transition::onlyFree || way.isOnRelease || way.goesOnlyOnwards;
        const float exit = exitOf(way, progress());
        return !isAside && std::abs(exit - progress()) < kNear && std::abs(exit - takenFrom) > kTurned &&
               isAllowed(way);
    };
    const auto found = std::ranges::find_if(ways, isNearlyThere);
    return found == ways.end() ? nullptr : &*found;
}

bool Legs::isDrawnPast(const Transition& frees) const {
    constexpr float kDrawn = 0.1f;
    constexpr float kMostly = 0.5f;
    if (!frees.freesWhenDrawn || !part.touchedDown || hand.isPuttingOn() || glm::length(part.drag()) < kDrawn)
        return false;
    const auto isDrawn = [drag = normalised(part.drag())](Vec3 way) {
        return glm::dot(drag, DetailController::seenWay(way)) > kMostly;
    };
    const auto out = std::ranges::find_if(
        ways, [this](const Transition& way) { return !at(way.from)->isLoose && at(way.to)->isLoose; });
    if (out == ways.end()) return false;
    const Vec3 place = part.object->position();
    if (!isDrawn(spot(*at(out->from), exitOf(*out, 0)).position - place)) return false;
    // Where it can slide with the hand that does it itself.
    const Leg& leg = *at(frees.from);
    const float other = frees.leadsFromStart() ? 1.0f : 0.0f;
    return leg.turns != Leg::none || !isDrawn(spot(leg, 1 - other).position - spot(leg, other).position);
}

bool Legs::isLedAsideFrom(const Transition& out) const {
    constexpr float kAside = 0.5f;
    if (!out.goesWhenLedAside || !part.touchedDown || hand.isPuttingOn()) return false;
    const Vec3 drag = part.drag();
    const Object* path = current().path ? current().path() : nullptr;
    if (!path) return glm::length(drag) > kAside;
    const Vec3 way = DetailController::seenWay(part.alongPath(path));
    return glm::length(drag - way * glm::dot(drag, way)) > kAside;
}

bool Legs::isLedRoundCornerOf(const Transition& way) const {
    constexpr float kNearly = 0.2f;
    constexpr float kStraight = 0.9f;
    constexpr float kAcross = 0.5f;
    const Leg& leg = current();
    const bool slides = leg.turns == Leg::none && leg.path && leg.path()->child(0);
    if (!way.goesOnwards || !part.touchedDown || !slides || !way.leadsFromAnEnd()) return false;
    // Where the hand can draw it along this leg it does that.
    const Vec3 along = part.alongPath(leg.path());
    const float left = std::abs(exitOf(way, progress()) - progress());
    return left > 0 && left < kNearly && part.headsFor(wayInto(*at(way.to))) > kStraight &&
           std::abs(part.headsFor(along)) < kAcross;
}

const Transition* Legs::wayFree() const {
    const auto frees = [this](const Transition& way) {
        return way.from == now && (isDrawnPast(way) || isLedAsideFrom(way) || isLedRoundCornerOf(way)) &&
               isAllowed(way);
    };
    const auto found = std::ranges::find_if(ways, frees);
    return found == ways.end() ? nullptr : &*found;
}

void Legs::glideTo(const Transition* way) {
    constexpr float kTurnSpeed = 180;  // degrees and units for each second
    const Leg& leg = current();
    const bool isToStart = !way || way->leadsFromStart();
    if (leg.turns == Leg::none)
        return act(isToStart ? Spring::toStart(kGlideSpeed) : Spring::toEnd(kGlideSpeed));
    part.SpringRotate(kTurnSpeed * kFrameTime, isToStart ? *leg.from : *leg.to);
}

void Legs::follow(const Leg& leg) {
    const Vec3 before = part.object->position();
    part.deltaMove(poseOf(leg));
    const Object* path = part.moveBoundsObj;
    if (!path->child(0)) return;
    const Vec3 wanted = part.fingersWay(path, path->child(0));
    const float length = glm::dot(wanted, wanted);
    if (length == 0) return;
    const float done = glm::dot(part.object->position() - before, wanted) / length;
    // One that already stands there is only pushed against it.
    if (done > 0) leftOver = part.moveDelta * (1 - clamp01(done));
}

void Legs::move() {
    constexpr float kMovedOn = 0.1f;  // of the way
    const Leg& leg = current();
    leftOver = Vec3(0);
    if (leg.path) part.moveBoundsObj = leg.path();
    const float before = leg.stops.empty() ? 0 : progress();
    const Spot start{part.object->position(), part.object->localEuler()};
    if (!part.touchedDown) takenFrom = progress();
    hasJustCome &= part.touchedDown && std::abs(progress() - hasComeAt) < kMovedOn;
    const bool isWorkingFree = step();
    if (!leg.stops.empty()) keepFromStops(before);
    // One that has come up against something works no more: the hand is not to wait for it.
    const bool hasMoved =
        part.object->position() != start.position || part.object->localEuler() != start.angles;
    if (isWorkingFree && hasMoved) part.keepHandWaiting();
    if (leaving && !hasMoved && !isReached(*leaving)) leaving = nullptr;
    if (goesTo != 0 && !hasMoved) {
        goesTo = 0;
        part.moveDelta = Vec3(0);  // it is there, and pushes on no further
    }
    if (leg.cam) part.setInCurrentBoundsPercentPosition(leg.cam->at(progress()));
    if (leg.tilts) tilt(leg);
    click();
}

bool Legs::step() {
    const Leg& leg = current();
    const Spring* spring = acting(part.touchedDown ? leg.heldSprings : leg.freeSprings);
    const bool isDriven = leg.driver && leg.isDriven();
    if (part.touchedDown || (leaving && !isAllowed(*leaving))) leaving = nullptr;
    if (part.touchedDown || spring) goesTo = 0;
    if (const Transition* free = wayFree()) {
        const bool isDrawnOut = !free->goesWhenLedAside && isDrawnPast(*free);
        glideTo(free);
        // That is no push: the hand means to go on from there.
        if (isDrawnOut) part.moveDelta = Vec3(0);
        return true;
    }
    if (leaving) {
        glideTo(leaving);
    } else if (const Transition* home = wayHome(); isGoingHome(home, spring || isDriven)) {
        glideTo(home);
    } else if (isDriven && !part.touchedDown) {
        part.setInCurrentBoundsPercentPosition(clamp01(leg.driver()));
        if (leg.held) part.object->setLocalEuler(*leg.held);
    } else if (goesTo != 0) {
        act(goesTo > 0 ? Spring::toEnd(kGlideSpeed) : Spring::toStart(kGlideSpeed));
    } else if (spring) {
        act(*spring);
        return part.touchedDown;
    } else if (part.touchedDown) {
        goWithFinger(leg);
    }
    return false;
}

bool Legs::isGoingHome(const Transition* home, bool isMovedByOthers) const {
    constexpr float kNearlyHome = 0.25f;
    const Leg& leg = current();
    if (leg.turns != Leg::none) return home;
    if (part.touchedDown || !leg.path || !leg.path()->child(0)) return false;
    if (home) return true;
    if (!hand.isPutOn() || now != first()) return false;
    return leg.fallsHome ||
           (!isMovedByOthers && progress() < std::max(kNearlyHome, nearlyThere(*leg.path())));
}

void Legs::goWithFinger(const Leg& leg) {
    switch (leg.turns) {
        case Leg::byFinger:
            if (leg.turnsDown()) return part.Rotate(*leg.from, *leg.to);
            return part.Rotate(*leg.to, *leg.from);
        case Leg::byPush:
            return part.RotateByDeltaMove(leg.axis, *leg.from, *leg.to);
        case Leg::none:
            if (leg.isLoose) return part.freeMove(poseOf(leg));
            if (leg.path) return follow(leg);
            part.SpringRotate(DetailController::kTurnSpeed * kFrameTime, poseOf(leg));
    }
}

void Legs::tilt(const Leg& leg) {
    const float done = part.getInCurrentBoundsPercentPosition();
    if (leg.isShorterWay) return part.setFromToAnglePercentRotation(*leg.from, *leg.to, done);
    part.setFromToAnglePercentRotation(leg.axis, *leg.from, *leg.to, done);
}

void Legs::keepFromStops(float before) {
    constexpr float kTouching = 1e-4f;
    for (const Leg::Stop& stop : current().stops) {
        const float reached = progress();
        const float at = *stop.fraction;
        const bool hasPassed =
            stop.isRear ? before <= at + kTouching && reached > at : before >= at - kTouching && reached < at;
        if (!hasPassed || !stop.when()) continue;
        if (const Leg& leg = current(); leg.turns != Leg::none) {
            part.setFromToAnglePercentRotation(leg.axis, *leg.from, *leg.to, at);
        } else {
            part.setInCurrentBoundsPercentPosition(at);
        }
    }
}

bool Legs::isAtRearStop() const {
    constexpr float kTouching = 1e-3f;
    const float reached = progress();
    if (reached > 1 - kTouching) return true;
    return std::any_of(current().stops.begin(), current().stops.end(), [&](const Leg::Stop& stop) {
        return stop.isRear && std::abs(reached - *stop.fraction) < kTouching && stop.when();
    });
}

// Where a part's travel ends now: a closed cover may shorten it a little. One that a safety stops long before
// that has not come to its end.
static float rearEndOf(const Leg& leg) {
    constexpr float kNearlyAll = 0.7f;
    float end = 1;
    for (const Leg::Stop& stop : leg.stops)
        if (stop.isRear && *stop.fraction > kNearlyAll && stop.when()) end = std::min(end, *stop.fraction);
    return end;
}

void Legs::click() {
    const Leg& leg = current();
    if (!leg.startClick && !leg.endClick && !leg.leavingClick) return;
    constexpr float kArrived = 0.01f;
    constexpr float kAway = 0.1f;
    if (!clicksAtStart && progress() > kAway) part.soundCtrl->PlaySound(leg.leavingClick);
    const auto listen = [&](const Clip* clip, float distance, bool& isDue) {
        if (distance < kArrived && std::exchange(isDue, false)) part.soundCtrl->PlaySound(clip);
        isDue |= distance > kAway;
    };
    listen(leg.startClick, progress(), clicksAtStart);
    listen(leg.endClick, rearEndOf(leg) - progress(), clicksAtEnd);
}

float Legs::progress() const {
    if (imagined) return imagined->fraction;
    const Leg& leg = current();
    if (leg.turns != Leg::none) return part.getFromToAnglePercentRotation(leg.axis, *leg.from, *leg.to);
    return leg.isLoose || !leg.path ? 0 : part.getInCurrentBoundsPercentPosition(leg.path());
}

float Legs::nextTowards(float fraction, float unitsPerSecond) const {
    const Object* path = current().path();
    const float length = glm::distance(path->position(), path->child(0)->position());
    return moveTowards(progress(), fraction, unitsPerSecond * kFrameTime / length);
}

// A hand that pushes a part aside from an end of its path takes it a little way back, too: it never goes
// quite straight. One that draws it back along the path goes a little aside.
static bool isPushedAsideAt(const DetailController& part, const Legs& legs, const Transition& way,
                            float end) {
    constexpr float kNear = 0.05f;
    constexpr float kAside = 0.5f;
    if (!part.touchedDown || way.pushes.empty()) return false;
    const Object* path = legs.current().path();
    const Vec3 along = glm::inverse(part.object->parent()->rotation()) * normalised(part.alongPath(path));
    const Quat turn = part.object->parent()->rotation();
    const float back = part.headsFor(turn * along * (end > 0 ? -1.0f : 1.0f));
    const auto isAside = [&](Vec3 push) {
        return std::abs(glm::dot(push, along)) < kAside && part.headsFor(turn * push) > back;
    };
    return std::all_of(way.pushes.begin(), way.pushes.end(), isAside) &&
           std::abs(legs.progress() - end) < kNear;
}

bool Legs::isReached(const Transition& way) const {
    const Leg& leg = current();
    const auto isAtAngle = [&](const Vec3& angles) {
        return roundEven(part.object->localEuler()[leg.axis]) == roundEven(angles[leg.axis]);
    };
    const bool turns = leg.turns != Leg::none;
    switch (way.place) {
        case Transition::anywhere:
            return true;
        case Transition::start:
            return turns ? isAtAngle(*leg.from)
                         : part.standsAt(leg.path()) || isPushedAsideAt(part, *this, way, 0);
        case Transition::end:
            return turns ? isAtAngle(*leg.to)
                         : part.standsAt(leg.path()->child(0)) || isPushedAsideAt(part, *this, way, 1);
        case Transition::lessThan:
            return progress() < way.fraction;
        case Transition::moreThan:
            return progress() > way.fraction;
        case Transition::beyondPoint: {
            const Vec3 along = part.alongPath(leg.path());
            return glm::dot(part.object->position() - (*way.point)->position(), along) > 0;
        }
        case Transition::beyondPose:
            return part.object->localEuler()[leg.axis] >= (*way.limit)[leg.axis];
        case Transition::beforePose:
            return part.object->localEuler()[leg.axis] < (*way.limit)[leg.axis];
        case Transition::zone:
            return isOverWayIn(way);
    }
    return false;
}

const Collider* Legs::zoneOf(const Transition& way) const {
    if (way.point) return (*way.point)->get<Collider>();
    const Object* path = at(way.to)->path();
    const auto* atStart = path->get<Collider>();
    return atStart || !path->child(0) ? atStart : path->child(0)->get<Collider>();
}

bool Legs::isOverWayIn(const Transition& way, bool isJustItsEntry) const {
    return isOverWayIn(way, isJustItsEntry, part.object->position());
}

bool Legs::isOverWayIn(const Transition& way, bool isJustItsEntry, Vec3 place) const {
    const Collider* zone = zoneOf(way);
    const Object* entry = zone->object;
    const bool isOnlyAtEntry = way.point || isJustItsEntry || !at(way.to)->path;
    const Object* path = isOnlyAtEntry ? nullptr : at(way.to)->path();
    const Object* seat = !path || !path->child(0) ? entry : entry == path ? path->child(0) : path;
    const auto isSeenOver = [&](Vec3 point) { return part.isSeenOverWay(zone, seat->position(), point); };
    return isSeenOver(place) ||
           (part.connectPoint && isSeenOver(part.connectPoint->position() + place - part.object->position()));
}

Vec3 Legs::pushFor(const Transition& way) const {
    const Object* parent = part.object->parent();
    if (way.goesOnlyOnwards) return wayInto(*at(way.to));
    Vec3 push(0);
    for (Vec3 axis : way.pushes)
        push += parent->rotation() * axis;
    if (!way.pushes.empty() || !way.needsPush) return push;
    const Leg& leg = way.place == Transition::zone ? *at(way.to) : *at(way.from);
    if (leg.turns == Leg::byPush) {
        const bool isAtEnd = way.place == Transition::end || way.place == Transition::moreThan;
        const bool isAtStart = way.place == Transition::start || way.place == Transition::lessThan;
        return part.leverWay(*leg.from, *leg.to) * (isAtEnd ? 1.0f : isAtStart ? -1.0f : 0.0f);
    }
    if (leg.turns != Leg::none || !leg.path || !leg.path()->child(0)) return push;
    const Object* path = leg.path();
    const Vec3 along = normalised(part.alongPath(path));
    switch (way.place) {
        case Transition::end:
        case Transition::moreThan:
        case Transition::beyondPoint:
            return along;
        case Transition::start:
        case Transition::lessThan:
            return -along;
        case Transition::zone: {  // into the path, away from the end at which the zone lies
            const Vec3 entry = zoneOf(way)->object->position();
            const bool isNearStart =
                glm::length(entry - path->position()) <= glm::length(entry - path->child(0)->position());
            return isNearStart ? along : -along;
        }
        default:
            return push;
    }
}

Vec3 Legs::wayInto(const Leg& leg) const {
    const auto away = [&](float fraction) {
        const Spot end = spot(leg, fraction);
        return glm::distance(end.position, part.object->position()) +
               glm::radians(angleBetween(fromEuler(end.angles), part.object->localRotation()));
    };
    const Vec3 way = leg.turns != Leg::none ? part.leverWay(*leg.from, *leg.to) : part.alongPath(leg.path());
    return away(0) <= away(1) ? way : -way;
}

bool Legs::isPressedTo(const Transition& way) const {
    const Spring* pressed = part.touchedDown ? acting(current().heldSprings) : nullptr;
    if (!pressed || !pressed->angles || !way.leadsFromAnEnd()) return false;
    return *pressed->angles == (way.leadsFromStart() ? *current().from : *current().to);
}

bool Legs::isPushed(const Transition& way) const {
    // Shares of a movement that have to lead into the next leg.
    constexpr float kMostly = 0.6f;
    constexpr float kIntent = 0.8f;
    constexpr float kStraight = 0.95f;
    if ((way.freeNeedsNoPush && !part.touchedDown) || isDrawnPast(way) || isLedAsideFrom(way)) return true;
    if (way.goesOnlyOnwards)
        return part.headsFor(wayInto(*at(way.to))) > kMostly && part.pushAlong(wayInto(*at(way.to))) > 0;
    // A part that has just come off, and is moved aside, does not want to go on again.
    const bool wantsIntent = way.place == Transition::zone && (!hand.hasBeenClear() || hand.isTakenAway());
    if (!way.pushes.empty()) {
        const Vec3 push = part.getLocalMoveDirection();
        // A push along one axis is none along another, whatever rounding leaves there.
        const float least = glm::length(push) * (wantsIntent ? kIntent : 1e-4f);
        return std::all_of(way.pushes.begin(), way.pushes.end(),
                           [&](Vec3 axis) { return glm::dot(push, axis) > least; });
    }
    if (current().turns != Leg::none && (!part.touchedDown || isPressedTo(way))) return true;
    if (way.needsPush && current().turns == Leg::byFinger) {
        // A hand that turns it back leads a little that way too.
        if (way.goesOnwards && part.headsFor(wayInto(*at(way.to))) > kMostly) return true;
        const float turn = part.getTouchRotateDelta() * (current().turnsDown() ? -1.0f : 1.0f);
        if (way.place == Transition::start || way.place == Transition::lessThan) return turn < 0;
        if (way.place == Transition::end || way.place == Transition::moreThan) return turn > 0;
    }
    const Vec3 wanted = pushFor(way);
    if (way.goesOnwards) return part.pushAlong(wanted) + part.pushAlong(wayInto(*at(way.to))) > 0;
    // Where no push tells whether the hand wants it back, or just carries it across, it has to be let go. So
    // it is with a way that rises from the table: one looks into it.
    constexpr float kSeenAlong = 0.5f;
    const bool isTellingPush = glm::length(Vec2(wanted.x, wanted.z)) > kSeenAlong;
    if (way.place == Transition::zone && !isTellingPush && hand.isTakenAway() && way.to == cameFrom)
        return false;
    const float push = wanted == Vec3(0) ? 0 : part.pushAlong(wanted);
    // The hand that took it off, and has been away with it, more often carries it past.
    const bool isPassing = way.place == Transition::zone && hand.isTakenAway() && way.to == cameFrom;
    if (isPassing && (part.headsFor(wanted) < kStraight || !isLinedUp(way))) return false;
    const float least = wantsIntent ? glm::length(part.moveDelta) * kIntent : 0;
    return wanted == Vec3(0) || push > least;
}

bool Legs::isPushedTo(const Transition& way) const {
    const Object* path = current().path();
    const float push = part.pushAlong(part.alongPath(path));
    return way.leadsFromStart() ? push < 0 : push > 0;
}

float Legs::besideNearestSeat() const {
    float nearest = std::numeric_limits<float>::max();
    for (const Transition& way : ways) {
        if (way.from == now && way.place == Transition::zone) nearest = std::min(nearest, besideSeatOf(way));
    }
    return nearest;
}

float Legs::besideSeatOf(const Transition& way) const {
    constexpr float kNowhere = std::numeric_limits<float>::max();
    if (legs.front().isLoose) return kNowhere;  // a cartridge has no seat of its own
    const std::vector<const Transition*> home = route(way.to, first());
    const bool isElsewhere =
        std::ranges::any_of(home, [this](const Transition* next) { return at(next->to)->isLoose; });
    const Leg& seat = isElsewhere ? *at(way.to) : legs.front();
    if (!seat.path && !seat.pivot) return kNowhere;
    return seenBeside(spot(seat, 0).position, part.object->position(), part.camera());
}

float Legs::besideWayHome(const Transition& way) const {
    constexpr int kPlaces = 8;
    float nearest = std::numeric_limits<float>::max();
    std::vector<const Transition*> home = route(way.to, first());
    home.insert(home.begin(), &way);
    for (const Transition* next : home) {
        const Leg& leg = *at(next->to);
        if (leg.isLoose) break;
        if (leg.turns != Leg::none || !leg.path || !leg.path()->child(0)) continue;
        for (int place = 0; place <= kPlaces; ++place) {
            const Vec3 there = spot(leg, static_cast<float>(place) / kPlaces).position;
            nearest = std::min(nearest, seenBeside(there, part.object->position(), part.camera()));
        }
    }
    return nearest;
}

bool Legs::isLinedUp(const Transition& way) const {
    constexpr float kNear = 0.08f;
    const Ray look = part.camera().rayThrough(Vec2(part.camera().toScreen(part.object->position())));
    const Vec3 aside = normalised(glm::cross(look.direction, pushFor(way)));
    return std::abs(glm::dot(look.origin - zoneOf(way)->object->position(), aside)) < kNear;
}

bool Legs::isAllowed(const Transition& way) const {
    return std::all_of(way.conditions.begin(), way.conditions.end(),
                       [](const Condition& holds) { return holds(); });
}

bool Legs::holds(const Transition& way) const {
    if (way.from != now) return false;
    if (leaving) return &way == leaving && isReached(way);
    if (const Transition* home = wayHome()) {
        const bool turns = current().turns != Leg::none;
        const bool isLed = part.touchedDown && !turns;
        if (&way == home && (!isLed || (hand.isPuttingOn() && current().fallsHome && isPushedTo(way))))
            return isReached(way);
        if (turns) return false;
    }
    if (hand.isPuttingOn() && at(way.to)->isLoose && isStillOverWayIn()) return false;
    // The hand that has just freed it trembles, and would lose it.
    if (way.letsGo && comesOff() && hand.isTakenAway() && way.to == cameFrom) return false;
    if (way.hold == Transition::onlyHeld && !part.touchedDown) return false;
    if (way.hold == Transition::onlyFree && part.touchedDown) return false;
    if (way.place == Transition::zone && !mayGoOn(way)) return false;
    if (way.isOnceMovedAway && !hand.hasBeenClear()) return false;
    // The hand that has just freed it trembles.
    if (hasJustCome && way.letsGo && way.to == cameFrom) return false;
    return isPushed(way) && isAllowed(way) && isReached(way);
}

bool Legs::isStillOverWayIn() const {
    return std::ranges::any_of(ways, [this](const Transition& way) {
        return at(way.from)->isLoose && way.place == Transition::zone &&
               isOverWayIn(way, false, part.placeInHand());
    });
}

Handling::Look Legs::look() const {
    constexpr float kHome = 0.01f;
    Handling::Look seen{.isHeld = part.isInHand(), .isLoose = current().isLoose, .fromHome = -1};
    if (!seen.isLoose) {
        const bool glidesHome = current().turns == Leg::none && current().path && current().path()->child(0);
        seen.isHome = now == first() && !(glidesHome && progress() > kHome);
        return seen;
    }
    const Vec3 place = part.object->position();
    seen.isOverWayIn = !hand.hasBeenClear() && std::ranges::any_of(ways, [this](const Transition& way) {
        return way.from == now && way.place == Transition::zone && isOverWayIn(way, false);
    });
    if (!seen.isHeld) return seen;
    seen.fromExit = seenBeside(cameOffAt, place, part.camera());
    if (legs.front().isLoose) return seen;
    seen.fromHome = seenBeside(spot(legs.front(), 0).position, place, part.camera());
    for (const Transition& way : ways) {
        if (way.from != now || way.place != Transition::zone) continue;
        const Vec3 entry = zoneOf(way)->object->position();
        seen.fromHome = std::min(seen.fromHome, seenBeside(entry, place, part.camera()));
    }
    seen.fromSeat = besideNearestSeat();
    return seen;
}

void Legs::check() {
    if (!isEmpty()) hand.notice(look());
    for (const Transition& way : ways) {
        if (!way.isOnRelease && holds(way)) perform(way);
    }
}

void Legs::checkRelease() {
    if (part.isClick() && !hasJustCome) {
        const auto clicked = std::ranges::find_if(ways, [this](const Transition& way) {
            return way.from == now && way.goesAtClick && way.mayBeClicked() && isAllowed(way);
        });
        if (clicked != ways.end()) return perform(*clicked);
    }
    constexpr float kCarried = 0.1f;  // one that is only touched stays where it lies, also over its way home
    const bool isCarried = !hand.isTakenAway() && glm::length(part.drag()) > kCarried;
    for (const Transition& way : ways) {
        const bool leadsOn =
            way.from == now && way.place == Transition::zone && mayGoOn(way) && isAllowed(way);
        const bool isPutDown =
            leadsOn && (hand.isBroughtTo(besideSeatOf(way)) || (hand.isBrought() && isReached(way)) ||
                        (isCarried && hand.isBroughtTo(besideWayHome(way))));
        if (!isPutDown && !(way.isOnRelease && holds(way))) continue;
        perform(way);
        return;
    }
    if (isEmpty()) return;
    // What a hand is putting on goes home by itself until it has been there.
    if (hand.isPuttingOn()) {
        if (!hand.isPutOn()) goesTo = nearlyDrawnTo();
        return;
    }
    leaving = wayOut(place());
    if (!leaving) leaving = wayTurned();
    goesTo = leaving ? 0 : nearlyDrawnTo();
}

std::string Legs::refusal(const Transition& way) const {
    std::string all;
    for (const Condition& holds : way.conditions) {
        if (!holds()) all += "; " + holds.told();
    }
    for (const Leg::Stop& stop : current().stops) {
        if (stop.when()) all += "; " + (!stop.when).told();
    }
    return all + part.heldUp();
}

void Legs::perform(const Transition& way) {
    const int before = part.standing();
    const bool hasTurned = current().turns != Leg::none;
    if (current().isLoose) leftOver = part.moveDelta;
    place(way);
    part.changeLeg(*at(way.to));
    const Leg& next = current();
    if (part.touchedDown && next.turns == Leg::none && !next.isLoose) {
        // The hand that has turned it already draws it on; a quick one is past the end of its path by then,
        // and the rest of its motion takes the part on.
        if (hasTurned && next.path) part.deltaMove(poseOf(next));
        part.touch_next -= std::exchange(leftOver, Vec3(0));
    }
    if (way.letsGo) part.onTouchUp();
    for (const auto& action : way.actions)
        action();
    if (way.takesOver) part.ToggleTouchToOther(way.takesOver);
    part.reached(before);
}

void Legs::take(int number) {
    const int before = part.standing();
    for (const Transition& way : ways) {
        if (way.from != now || way.to != number) continue;
        place(way);
        break;
    }
    part.changeLeg(*at(number));
    hasJustCome = true;  // in the hand to which the button passes it that has freed it, if there is one
    part.reached(before);
}

void Legs::place(const Transition& way) {
    const Leg& next = *at(way.to);
    if (way.placedAt >= 0 && next.path) part.setInCurrentBoundsPercentPosition(way.placedAt, next.path());
    if (way.takesPose) part.object->setLocalEuler(entryPose(next, std::max(way.placedAt, 0.0f)));
    part.soundCtrl->PlaySound(way.clip);
}

Vec3 Legs::entryPose(const Leg& leg, float fraction) const {
    return leg.held ? *leg.held : spot(leg, fraction).angles;
}

Legs::Spot Legs::spot(const Leg& leg, float fraction) const {
    Spot spot{part.object->position(), poseOf(leg)};
    const Object* path = leg.path ? leg.path() : nullptr;
    if (path && path->child(0))
        spot.position = glm::mix(path->position(), path->child(0)->position(),
                                 leg.cam ? leg.cam->at(fraction) : fraction);
    if (leg.pivot) spot.position = (*leg.pivot)->position();
    if ((leg.turns != Leg::none || leg.tilts) && fraction != kAtRest)
        spot.angles = glm::mix(*leg.from, *leg.to, fraction);
    if (leg.isShorterWay && fraction > 0 && fraction < 1)
        spot.angles = toEuler(slerpClamped(fromEuler(*leg.from), fromEuler(*leg.to), fraction));
    return spot;
}
