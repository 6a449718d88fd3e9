// How a part moves by its table.
#include "core/parts/legs.h"

#include <algorithm>
#include <utility>

#include "core/parts/fingers.h"
#include "core/parts/hand.h"
#include "core/parts/intent.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

static constexpr float kGlideSpeed = 4;  // units for each second, where no spring drives it

// Takes the part over to another leg. The order counts: the old leg's turn, path, looseness and
// springs are read before now changes, and progress() only after that, when it measures the new
// leg.
void Legs::enter(int number) {
    const bool hasTurned = current().turns != Leg::none;
    // A hand that leads it on from there doesn't want it home.
    if (now == first() && !current().isLoose && !current().fallsHome)
        hand.notice({.isHeld = part.isInHand(), .isHome = true});
    hand.goOver(part.isInHand(), current().isLoose, at(number)->isLoose);
    if (!current().heldSprings.empty()) part.leadAnew();
    cameOffAt = part.object->position();
    const Object* path = current().path ? current().path() : nullptr;
    glides.reset();
    cameFrom = now;
    now = number;
    standsOn = at(number);
    if (current().carrier) part.object->setParent(current().carrier);
    if (current().path) part.moveBoundsObj = current().path();
    if (current().pivot) part.object->setPosition((*current().pivot)->position());
    // A part off the weapon has both clicks due, so that its arrival at an end is heard even if it
    // comes there at once.
    if (current().isLoose) clicksAtStart = clicksAtEnd = true;
    if (part.touchedDown && !hasTurned && current().turns != Leg::none) part.holdAnew();
    const bool isSamePath = path && current().path && current().path() == path;
    // A hand that goes on along the same path keeps what has been tracked of it. On another path,
    // or with no finger, the old fractions mean nothing, and tracking starts from here.
    if (!isSamePath || !part.touchedDown) {
        takenFrom = turnedAt = ledTo = progress();
        handLedTo = part.handAt();
    }
    hasJustCome = part.touchedDown;
    hasComeAt = progress();
    stoodBefore = std::exchange(isAtRest, false);
}

// Stands the part on a leg at that fraction. enter comes first, as poseOf looks at standsOn; the
// clicks are cleared after it, so that a part set down at an end isn't heard arriving.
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
    return leg.held                              ? *leg.held
           : standsOn->isLoose && standsOn->held ? *standsOn->held
                                                 : part.object->localEuler();
}

// The list is in order of rank: a spring that may act hides those after it. Null when none may act
// or the list is empty.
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
    const Vec3 direction = normalised(part.alongPath(path));
    // How near it is to the end it is pulled to. With relaxed at 0.5, a spring to the start at
    // progress 0.2 has done 0.8, and moves by 1 - 0.5 * 0.8 = 0.6 of its step.
    const float done = clamp01(spring.speed < 0 ? 1 - progress() : progress());
    part.springMove(direction * std::copysign(glm::mix(step, step * spring.relaxed, done), spring.speed),
                    poseOf(current()));
}

// The first step of the route back to the first leg, or null if the part can't go home by itself.
// No leg on the route may be loose, or the part would come off on its way in, and the step must
// lead from an end, so that glide has a direction.
const Transition* Legs::wayHome() const {
    if (!hand.isPutOn() || now == first() || (current().turns != Leg::none && !current().fallsHome))
        return nullptr;
    const std::vector<const Transition*> home = route(now, first());
    const bool comesOffFirst = std::ranges::any_of(
        home, [this](const Transition* transition) { return at(transition->to)->isLoose; });
    if (home.empty() || comesOffFirst) return nullptr;
    return home.front()->leadsFromAnEnd() && isAllowed(*home.front()) ? home.front() : nullptr;
}

void Legs::glide(bool isToStart) {
    constexpr float kTurnSpeed = 180;  // degrees for each second
    const Leg& leg = current();
    if (leg.turns == Leg::none && !leg.path) return;
    if (leg.turns == Leg::none)
        return act(isToStart ? Spring::toStart(kGlideSpeed) : Spring::toEnd(kGlideSpeed));
    part.SpringRotate(kTurnSpeed * kFrameTime, isToStart ? *leg.from : *leg.to);
}

void Legs::follow(const Leg& leg) {
    const bool comesAside = std::ranges::any_of(links, &Transition::goesWhenLedAside);
    // A hand that leads across the path leaves the part where it is, unless the part is being put
    // on or a transition in the table wants that motion aside.
    if (!comesAside && !hand.isPuttingOn() && part.isLedAcross(part.moveBoundsObj)) return;
    const Vec3 before = part.object->position();
    part.deltaMove(poseOf(leg));
    const Object* path = part.moveBoundsObj;
    if (!path->child(0)) return;
    const Vec3 wanted = part.fingersWay(path, path->child(0));
    const float length = glm::dot(wanted, wanted);
    if (length == 0) return;
    // The share of the finger's way that the part has covered. If the finger wanted 5 units and
    // the path ended after 2, done is 0.4, and 0.6 of the motion stays in leftOver for perform to
    // hand on to the next leg.
    const float done = glm::dot(part.object->position() - before, wanted) / length;
    // One that already stands there is only pushed against it.
    if (done > 0) leftOver = part.moveDelta * (1 - clamp01(done));
}

// One frame of motion: step moves the part, then a slip is taken back, then the stops cut it
// short. Cam, tilt and click come last, since they go by the progress that is left after that.
void Legs::move() {
    const Leg& leg = current();
    leftOver = Vec3(0);
    if (leg.path) part.moveBoundsObj = leg.path();
    const float before = leg.stops.empty() ? 0 : progress();
    const Spot start{part.object->position(), part.object->localEuler()};
    if (!part.touchedDown) takenFrom = turnedAt = ledTo = progress();
    // The hand that has just pressed its catch slips a little: that doesn't push it shut again.
    const bool isSlip = !part.isNewPress && part.draggedBy() < kHandDraws;
    // Whoever has meant to go back does push it shut.
    const bool isLedBack = progress() < ledTo && part.isMeantToMoveFrom(handLedTo);
    const bool hasMovedOn = std::abs(progress() - hasComeAt) >= kHandNudges || isLedBack;
    hasJustCome &= part.touchedDown && (isSlip || !hasMovedOn);
    const bool isWorkingFree = step();
    if (hasJustCome && isSlip && progress() < hasComeAt) {
        part.object->setPosition(start.position);
        part.object->setLocalEuler(start.angles);
    }
    if (!leg.stops.empty()) keepFromStops(before);
    if (part.touchedDown) noticeTurn();
    // One that has come up against something works no more: the hand is not to wait for it.
    constexpr float kRounded = 1e-4f;  // degrees: angles come back a little different each time
    const bool hasMoved =
        part.object->position() != start.position ||
        glm::any(glm::greaterThan(glm::abs(part.object->localEuler() - start.angles), Vec3(kRounded)));
    isAtRest = !part.touchedDown && (isAtRest || !hasMoved);
    if (isWorkingFree && hasMoved) part.keepHandWaiting();
    // A glide that stands still is over, unless its transition is reached: holds must still find
    // glides set to let that one through.
    if (glides && !hasMoved && !(glides->transition && isReached(*glides->transition))) {
        glides.reset();
        part.moveDelta = Vec3(0);  // it is there, and pushes on no further
    }
    if (leg.cam) part.setInCurrentBoundsPercentPosition(leg.cam->at(progress()));
    if (leg.tilts) tilt(leg);
    click();
}

// Keeps where the hand last turned back and how far it has gone since. With turnedAt 0.2 and ledTo
// 0.5, a move to 0.6 shifts ledTo; going back to 0.4, if that is more than kHandNudges, makes
// turnedAt 0.6 and ledTo 0.4.
void Legs::noticeTurn() {
    const float here = progress();
    const bool goesOn = (here - ledTo) * (ledTo - turnedAt) >= 0;
    if (!goesOn && std::abs(here - ledTo) <= kHandNudges) return;
    if (!goesOn) turnedAt = ledTo;
    ledTo = here;
    handLedTo = part.handAt();
}

// Moves the part by the first of these that applies: its way free, a glide, the way home, a
// driver, a spring, the finger. True means that the part works itself along, and move then keeps
// the hand waiting.
bool Legs::step() {
    const Leg& leg = current();
    const Spring* spring = acting(part.touchedDown ? leg.heldSprings : leg.freeSprings);
    const bool isDriven = leg.driver && leg.isDriven();
    const bool isMovedByOthers = spring || isDriven;
    // A finger ends a glide. So does a barred transition or, for a glide without one, a spring or
    // driver that takes over.
    if (part.touchedDown ||
        (glides && (glides->transition ? !isAllowed(*glides->transition) : isMovedByOthers)))
        glides.reset();
    const Intent meant(*this);
    if (const Transition* free = meant.wayFree()) {
        const bool isDrawnOut = !free->goesWhenLedAside && meant.isDrawnPast(*free);
        glide(free->leadsFromStart());
        // That is no push: the hand means to go on from there.
        if (isDrawnOut) part.moveDelta = Vec3(0);
        return true;
    }
    if (glides) {
        glide(glides->isToStart);
    } else if (const Transition* home = wayHome(); isGoingHome(home, isMovedByOthers)) {
        glide(!home || home->leadsFromStart());
    } else if (isDriven && !part.touchedDown) {
        part.setInCurrentBoundsPercentPosition(clamp01(leg.driver()));
        if (leg.held) part.object->setLocalEuler(*leg.held);
    } else if (spring) {
        act(*spring);
        return part.touchedDown;
    } else if (part.touchedDown) {
        goWithFinger(leg);
    }
    return false;
}

// A turn is asked about before touchedDown, since it may go home in the hand, too; a slide does so
// only when let go. On the first leg home is null, and a part that is put on goes to the start if
// it falls home, or if nothing else moves it and it is in its seat or near enough.
bool Legs::isGoingHome(const Transition* home, bool isMovedByOthers) const {
    const Leg& leg = current();
    if (leg.turns != Leg::none) return home;
    if (part.touchedDown || !leg.path || !leg.path()->child(0)) return false;
    if (home) return true;
    if (!hand.isPutOn() || now != first()) return false;
    return leg.fallsHome || (!isMovedByOthers && hand.isPutInSeat()) ||
           (!isMovedByOthers && progress() < std::max(kNearlyHeld, Intent::nearlyThere(*leg.path())));
}

void Legs::goWithFinger(const Leg& leg) {
    switch (leg.turns) {
        case Leg::byFinger:
            // Rotate gets the end with the greater y first either way: a turn from 0 to 90 and one
            // from 90 to 0 both pass 90, then 0.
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

// Only a stop that this very step has crossed holds the part. A rear stop at 0.6 sets a part that
// went from 0.55 to 0.7 back to 0.6, but lets one pass that was at 0.65 before.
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

Vec3 Legs::position() const {
    const bool isElsewhere = isForetold() && !current().isLoose;
    return isElsewhere ? spot(current(), clamp01(progress())).position : part.object->position();
}

bool Legs::isDrawn() const {
    return glides || (part.touchedDown && (part.isMeantToMove() || progress() > kHandNudges));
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
    // With rear stops at 0.95 and 0.5 that both hold, the end is 0.95: the one at 0.5 is not above
    // kNearlyAll and is left out.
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
    // Has to come before listen, which sets clicksAtStart beyond the same distance: so the sound
    // is heard once for each time the part leaves.
    if (!clicksAtStart && progress() > kAway) part.soundCtrl->PlaySound(leg.leavingClick);
    // A click falls due beyond kAway and is used up within kArrived, so a part that trembles in
    // between is silent: 0.12 from the end makes it due, 0.05 does nothing, 0.005 plays it once.
    const auto listen = [&](const Clip* clip, float distance, bool& isDue) {
        if (distance < kArrived && std::exchange(isDue, false)) part.soundCtrl->PlaySound(clip);
        isDue |= distance > kAway;
    };
    listen(leg.startClick, progress(), clicksAtStart);
    listen(leg.endClick, rearEndOf(leg) - progress(), clicksAtEnd);
}

float Legs::progress() const {
    // An imagined fraction goes before all else, so that the same questions can be asked of a
    // place where the part isn't. The turn goes before the path, so a cam leg is measured by its
    // turn.
    if (imagined) return imagined->fraction;
    const Leg& leg = current();
    if (leg.turns != Leg::none) return part.getFromToAnglePercentRotation(leg.axis, *leg.from, *leg.to);
    return leg.isLoose || !leg.path ? 0 : part.getInCurrentBoundsPercentPosition(leg.path());
}

// Turns a speed in units into one in fractions: on a path 2 units long, 4 units a second are 2
// whole paths a second. The leg needs a path with a child that lies away from its start.
float Legs::nextTowards(float fraction, float unitsPerSecond) const {
    const Object* path = current().path();
    const float length = glm::distance(path->position(), path->child(0)->position());
    return moveTowards(progress(), fraction, unitsPerSecond * kFrameTime / length);
}

bool Legs::isReached(const Transition& transition) const {
    const Leg& leg = current();
    // Compares whole degrees, and about the leg's axis alone: 89.6 and 90.2 both count as 90.
    const auto isAtAngle = [&](const Vec3& angles) {
        return roundEven(part.object->localEuler()[leg.axis]) == roundEven(angles[leg.axis]);
    };
    const bool turns = leg.turns != Leg::none;
    switch (transition.place) {
        case Transition::anywhere:
            return true;
        case Transition::start:
            return turns ? isAtAngle(*leg.from)
                         : part.standsAt(leg.path()) || Intent(*this).isPushedAsideAt(transition, 0);
        case Transition::end:
            return turns
                       ? isAtAngle(*leg.to)
                       : part.standsAt(leg.path()->child(0)) || Intent(*this).isPushedAsideAt(transition, 1);
        case Transition::lessThan:
            return progress() < transition.fraction;
        case Transition::moreThan:
            return progress() > transition.fraction;
        case Transition::beyondPoint: {
            const Vec3 along = part.alongPath(leg.path());
            return glm::dot(part.object->position() - (*transition.point)->position(), along) > 0;
        }
        case Transition::beyondPose:
            return part.object->localEuler()[leg.axis] >= (*transition.limit)[leg.axis];
        case Transition::beforePose:
            return part.object->localEuler()[leg.axis] < (*transition.limit)[leg.axis];
        case Transition::zone:
            return isOverWayIn(transition);
    }
    return false;
}

// Looks on the named object, or else at the start of the next path, then at its end. isOverWayIn
// and pushFor read through the result without asking, so a collider must be there.
const Collider* Legs::zoneOf(const Transition& transition) const {
    if (transition.point) return (*transition.point)->get<Collider>();
    const Object* path = at(transition.to)->path();
    const auto* atStart = path->get<Collider>();
    return atStart || !path->child(0) ? atStart : path->child(0)->get<Collider>();
}

bool Legs::isOverWayIn(const Transition& transition, bool isJustItsEntry) const {
    return isOverWayIn(transition, isJustItsEntry, part.object->position());
}

bool Legs::isOverWayIn(const Transition& transition, bool isJustItsEntry, Vec3 place) const {
    const Collider* zone = zoneOf(transition);
    const Object* entry = zone->object;
    const bool isOnlyAtEntry = transition.point || isJustItsEntry || !at(transition.to)->path;
    const Object* path = isOnlyAtEntry ? nullptr : at(transition.to)->path();
    // The end of the path away from the zone: the child if the zone lies at the start, else the
    // start. Where only the entry counts, it is the zone's own object.
    const Object* seat = !path || !path->child(0) ? entry : entry == path ? path->child(0) : path;
    return part.isSeenOverWay(zone, seat->position(), place);
}

// The direction in the world in which the hand has to push, or zero where none is asked or the leg
// gives none. Named axes are added up, so X with -Z gives a slant about 1.41 long, not 1.
Vec3 Legs::pushFor(const Transition& transition) const {
    const Object* parent = part.object->parent();
    if (transition.goesOnlyOnwards) return wayInto(*at(transition.to));
    Vec3 push(0);
    for (Vec3 axis : transition.pushes)
        push += parent->rotation() * axis;
    if (!transition.pushes.empty() || !transition.needsPush) return push;
    const Leg& leg = transition.place == Transition::zone ? *at(transition.to) : *at(transition.from);
    if (leg.turns == Leg::byPush) {
        const bool isAtEnd = transition.place == Transition::end || transition.place == Transition::moreThan;
        const bool isAtStart =
            transition.place == Transition::start || transition.place == Transition::lessThan;
        return part.leverWay(*leg.from, *leg.to) * (isAtEnd ? 1.0f : isAtStart ? -1.0f : 0.0f);
    }
    if (leg.turns != Leg::none || !leg.path || !leg.path()->child(0)) return push;
    const Object* path = leg.path();
    const Vec3 along = normalised(part.alongPath(path));
    switch (transition.place) {
        case Transition::end:
        case Transition::moreThan:
        case Transition::beyondPoint:
            return along;
        case Transition::start:
        case Transition::lessThan:
            return -along;
        case Transition::zone: {  // into the path, away from the end at which the zone lies
            const Vec3 entry = zoneOf(transition)->object->position();
            const bool isNearStart =
                glm::length(entry - path->position()) <= glm::length(entry - path->child(0)->position());
            return isNearStart ? along : -along;
        }
        default:
            return push;
    }
}

Vec3 Legs::wayInto(const Leg& leg) const {
    // Units and radians are added just to compare the two ends, so that a turn on the spot has a
    // nearer one, too. In a turn from 0 to 90 with the part at 80, away is 1.40 at the start and
    // 0.17 at the end, so the way leads back.
    const auto away = [&](float fraction) {
        const Spot end = spot(leg, fraction);
        return glm::distance(end.position, part.object->position()) +
               glm::radians(angleBetween(fromEuler(end.angles), part.object->localRotation()));
    };
    const Vec3 direction =
        leg.turns != Leg::none ? part.leverWay(*leg.from, *leg.to) : part.alongPath(leg.path());
    return away(0) <= away(1) ? direction : -direction;
}

bool Legs::isAllowed(const Transition& transition) const {
    return std::all_of(transition.conditions.begin(), transition.conditions.end(),
                       [](const Condition& holds) { return holds(); });
}

bool Legs::holds(const Transition& transition) const {
    if (transition.from != now) return false;
    // While a glide heads for a transition, only that one may be performed, and it needs no push,
    // just to be reached.
    if (glides && glides->transition) return &transition == glides->transition && isReached(transition);
    const Intent meant(*this);
    if (&transition == wayHome()) {
        // On the way home the part only has to arrive. If a finger leads it on a slide, that holds
        // just for a hand that is putting it on, on a leg that falls home, and pushes that way;
        // else the usual tests below decide.
        const bool isLed = part.touchedDown && current().turns == Leg::none;
        if (!isLed || (hand.isPuttingOn() && current().fallsHome && meant.isPushedTo(transition)))
            return isReached(transition);
    }
    if (transition.hold == (part.touchedDown ? Transition::onlyFree : Transition::onlyHeld)) return false;
    return !isSlip(transition, meant) && meant.isPushed(transition) && isAllowed(transition) &&
           isReached(transition) &&
           (transition.place != Transition::zone || meant.isNearestWayIn(transition));
}

bool Legs::isSlip(const Transition& transition, const Intent& meant) const {
    const bool leadsBack = transition.to == cameFrom;
    // It puts the part on, and comes a little back over the way in.
    if (hand.isPuttingOn() && at(transition.to)->isLoose && meant.isStillOverWayIn()) return true;
    // It has just brought the part there, or freed it, and trembles: it would lose that.
    const bool hasJustFreed = hasJustCome || (comesOff() && hand.isTakenAway());
    if (leadsBack && transition.letsGo && hasJustFreed) return true;
    // It only touches the loose part, or leads it away, though its grasp may move that towards its place.
    const bool isTouched = part.touchedDown && !hand.isTakenAway();
    if (transition.place == Transition::zone && isTouched && !hand.isLedHome()) return true;
    // It has pulled the part off there, and comes a little back.
    if (transition.place == Transition::zone && !mayGoOn(transition)) return true;
    // It hasn't carried the part away yet that it took off there.
    if (transition.isOnceMovedAway && !hand.hasBeenClear()) return true;
    // It has only tapped: that frees nothing that a catch holds, works nothing out of its place, and does
    // nothing for which a tutorial has no use.
    const Fingers* fingers = part.game->fingers();
    if (transition.needsMoreThanTap && fingers->isMereTap(part)) return true;
    // It only rests on what holds another part, and doesn't draw at that.
    if (transition.needsDrawing && !meant.draws(*transition.takesOver) && !fingers->isAskedFor(part))
        return true;
    if (part.touchedDown && fingers->isTapInVain(part)) return true;
    const bool isWorkedOut =
        part.touchedDown && comesOff() && transition.to != now && acting(current().heldSprings);
    if (isWorkedOut && fingers->isTapping(part)) return true;
    // It has drawn the part so far that this works itself free: that goes on, and not back.
    const Transition* free = leadsBack ? meant.wayFree() : nullptr;
    return free && free != &transition;
}

void Legs::check() {
    // The hand is told first, since isSlip asks it below whether the part is being put on or has
    // been taken away.
    if (!isEmpty()) hand.notice(Intent(*this).look());
    // The loop goes on after a perform: now may have changed, and an entry further down that
    // starts from the new leg can be performed in the same call. The order of the table therefore
    // matters.
    for (const Transition& transition : links) {
        if (!transition.isOnRelease && holds(transition)) perform(transition);
    }
}

// One release performs at most one transition. A click is tried first, then the ways in and what
// is marked onRelease, then the way home, and last a glide; what succeeds returns, so the order of
// the blocks is their rank.
void Legs::checkRelease() {
    // What has worked itself out in the hand meanwhile goes back.
    if (!hasJustCome && part.game->fingers()->isTapInVain(part)) return;
    if (part.isClick() && !hasJustCome) {
        glides = Intent(*this).whereAsked();
        if (glides) return;
        // A click asks for neither place nor push, just for mayBeClicked and the conditions.
        const auto clicked = std::ranges::find_if(links, [this](const Transition& transition) {
            return transition.from == now && transition.goesAtClick && transition.mayBeClicked() &&
                   isAllowed(transition);
        });
        if (clicked != links.end()) return perform(*clicked);
    }
    const Intent meant(*this);
    for (const Transition& transition : links) {
        const bool leadsOn = transition.from == now && transition.place == Transition::zone &&
                             mayGoOn(transition) && isAllowed(transition) && meant.isNearestWayIn(transition);
        if (!(leadsOn && meant.isPutDownFor(transition)) && !(transition.isOnRelease && holds(transition)))
            continue;
        // Asked before perform, since it is about the leg that perform leaves, and told to the
        // hand once the part is there.
        const bool isInSeat = leadsOn && meant.isPutInSeat(transition);
        perform(transition);
        if (isInSeat) hand.putInSeat();
        return;
    }
    // isReached is not asked: isLeftAtSeat also sends home a part that is merely near the start.
    // Only a transition straight to the first leg counts.
    const auto home = std::ranges::find_if(links, [this](const Transition& transition) {
        return transition.from == now && transition.to == first() && transition.leadsFromStart() &&
               isLeftAtSeat() && isAllowed(transition);
    });
    if (home != links.end()) return perform(*home);
    if (isEmpty()) return;
    // What works itself out in the hand goes back in once that has gone, but for what it has held until it
    // was out.
    constexpr float kOut = 0.99f;
    const bool isOut = progress() > kOut && !part.game->fingers()->isTapping(part);
    if (isOut || !acting(current().heldSprings)) glides = meant.goesOn();
}

// Let go near the start, the part counts as back in its seat. One that has just come out must have
// been pushed back a little: if it came at 0.2 and stays there, 0.2 is not below 0.2 * (1 -
// kHandNudges).
bool Legs::isLeftAtSeat() const {
    if (current().turns != Leg::none || !current().path || !current().path()->child(0)) return false;
    const Spring* spring = acting(current().freeSprings);
    if (spring && !spring->angles && spring->speed > 0) return false;  // it comes out by itself
    if (!hasJustCome && progress() < kAsGoodAsThere) return true;
    // What has come out of its seat in this hand, or by its button, stays there unless it is pushed back.
    return cameFrom == first() && progress() < std::min(hasComeAt * (1 - kHandNudges), kNearlyHeld);
}

bool Legs::isOverSeat() const {
    return Intent(*this).besideNearestSeat() < hand.reachOfSeat();
}

std::string Legs::refusal(const Transition& transition) const {
    std::string all;
    const auto add = [&all](const std::string& told) {
        // A reason that is already told, even as a piece of a longer one, isn't added again. Each
        // one is led by its own semicolon.
        if (all.find(told) == std::string::npos) all += "; " + told;
    };
    for (const Condition& holds : transition.conditions) {
        if (!holds()) add(holds.told());
    }
    for (const Leg::Stop& stop : current().stops) {
        if (stop.when()) add((!stop.when).told());
    }
    return all + part.heldUp();
}

void Legs::perform(const Transition& transition) {
    const int before = part.standing();
    if (current().isLoose) leftOver = part.moveDelta;
    // What the glide was for is read out now, since enter resets glides.
    const bool isLeaving = glides && glides->isLeaving;
    const std::optional<int> rest = glides ? glides->rest : std::nullopt;
    // The place comes before the change of leg: enter notes progress() on the new leg as
    // hasComeAt, and would otherwise note it from the old place.
    place(transition);
    part.changeLeg(*at(transition.to));
    const Leg& next = current();
    // What led it off pushes it no more: turned over it would go back on by that.
    if (next.isLoose && !part.touchedDown) part.moveDelta = Vec3(0);
    if (const Transition* onwards = isLeaving ? Intent(*this).nextOutwards(next) : nullptr)
        glides = Glide{onwards->leadsFromStart(), onwards, true};
    if (rest && rest != now) glides = Intent(*this).overTo(*rest);
    // A quick hand is past the end of its path by then, and the rest of its motion takes the part on.
    if (part.touchedDown && next.turns == Leg::none && !next.isLoose)
        part.touch_next -= std::exchange(leftOver, Vec3(0));
    if (transition.letsGo) part.onTouchUp();
    for (const auto& action : transition.actions)
        action();
    if (transition.takesOver) part.ToggleTouchToOther(transition.takesOver);
    part.reached(before);
}

// Puts the part on a leg without asking for push, place or conditions. The first link from here to
// there lends its place, pose and sound, but its actions don't run; without such a link nothing is
// placed.
void Legs::take(int number) {
    if (!at(number)) return;
    const int before = part.standing();
    for (const Transition& transition : links) {
        if (transition.from != now || transition.to != number) continue;
        place(transition);
        break;
    }
    part.changeLeg(*at(number));
    hasJustCome = true;  // in the hand to which the button passes it that has freed it, if there is one
    part.reached(before);
}

// The part is still on its old leg, so the next path is passed by name. A placedAt below 0, its
// first value, leaves the part where it is, and a pose is then taken at fraction 0.
void Legs::place(const Transition& transition) {
    const Leg& next = *at(transition.to);
    if (transition.placedAt >= 0 && next.path)
        part.setInCurrentBoundsPercentPosition(transition.placedAt, next.path());
    if (transition.takesPose)
        part.object->setLocalEuler(entryPose(next, std::max(transition.placedAt, 0.0f)));
    part.soundCtrl->PlaySound(transition.clip);
}

// A held pose goes before the angles of a turn or tilt, which spot would put in its place.
Vec3 Legs::entryPose(const Leg& leg, float fraction) const {
    return leg.held ? *leg.held : spot(leg, fraction).angles;
}

// Works out where the part would stand on a leg, without moving it. Later lines overrule earlier
// ones: the path the present place, a pivot the path, a turn or tilt the pose. A cam that gives
// 0.2 at 0.5 puts a half turned part a fifth along its path.
Legs::Spot Legs::spot(const Leg& leg, float fraction) const {
    Spot spot{part.object->position(), poseOf(leg)};
    const Object* path = leg.path ? leg.path() : nullptr;
    if (path && path->child(0))
        spot.position = glm::mix(path->position(), path->child(0)->position(),
                                 leg.cam ? leg.cam->at(fraction) : fraction);
    if (leg.pivot) spot.position = (*leg.pivot)->position();
    if ((leg.turns != Leg::none || leg.tilts) && fraction != kAtRest)
        spot.angles = glm::mix(*leg.from, *leg.to, fraction);
    // Mixing angles one by one need not go the shorter way, so in between the poses are mixed as
    // rotations. At 0 and 1 the angles stay just as they were written.
    if (leg.isShorterWay && fraction > 0 && fraction < 1)
        spot.angles = toEuler(slerpClamped(fromEuler(*leg.from), fromEuler(*leg.to), fraction));
    return spot;
}
