#include "core/parts/intent.h"

#include <algorithm>
#include <array>
#include <limits>
#include <utility>

#include "core/parts/fingers.h"
#include "core/parts/hand.h"
#include "core/parts/loose_parts.h"
#include "core/parts/workbench.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"

namespace {

// How far beside another place one is seen.
float seenBeside(Vec3 place, Vec3 one, const Camera& eye) {
    const Ray look = eye.rayThrough(Vec2(eye.toScreen(one)));
    return glm::length(glm::cross(place - look.origin, look.direction));
}

// How long a way looks to the hand.
float seenLength(Vec3 way) {
    return glm::length(way) * DetailController::seenShare(way);
}

}  // namespace

float Legs::Intent::nearlyThere(const Object& path) {
    const float length = glm::distance(path.position(), path.child(0)->position());
    return glm::clamp(kNearlyThere / path.scene().scale / length, kNearlyThereAtLeast, kNearlyThereAtMost);
}

// The first of these that has a say on that way decides.
bool Legs::Intent::isPushed(const Transition& transition) const {
    const Leg::Turning turns = table.current().turns;
    if (needsNoPush(transition)) return true;
    if (transition.goesOnlyOnwards) return headsInto(transition) && pushInto(transition) > 0;
    if (!transition.pushes.empty()) return isPushedAlongAxes(transition);
    if (turns != Leg::none && turnsByItself(transition)) return true;
    if (turns == Leg::byFinger && transition.needsPush && transition.leadsFromAnEnd())
        return isTurnedTo(transition);
    if (transition.goesOnwards) return part.pushAlong(table.pushFor(transition)) + pushInto(transition) > 0;
    return !isCarriedPast(transition) && isPushedAlong(transition);
}

bool Legs::Intent::needsNoPush(const Transition& transition) const {
    return (transition.freeNeedsNoPush && !part.touchedDown) || isDrawnPast(transition) ||
           isLedAsideFrom(transition) || isDrawnAslant(transition);
}

bool Legs::Intent::headsInto(const Transition& transition) const {
    return part.headsFor(table.wayInto(*table.at(transition.to))) > kHandHeadsThere;
}

float Legs::Intent::pushInto(const Transition& transition) const {
    return part.pushAlong(table.wayInto(*table.at(transition.to)));
}

bool Legs::Intent::isPushedAlongAxes(const Transition& transition) const {
    constexpr float kRounding =
        1e-4f;  // a push along one axis is none along another, whatever that leaves there
    const Vec3 push = part.getLocalMoveDirection();
    const float length = glm::length(push);
    // Two at right angles are kept to as well as can be by going between them.
    Vec3 between(0);
    for (Vec3 axis : transition.pushes)
        between += axis;
    if (isJustOff(transition) && glm::dot(push, normalised(between)) <= length * kHandInsists) return false;
    return std::ranges::all_of(transition.pushes,
                               [&](Vec3 axis) { return glm::dot(push, axis) > length * kRounding; });
}

bool Legs::Intent::turnsByItself(const Transition& transition) const {
    if (!part.touchedDown) return true;
    const Spring* pressed = table.acting(table.current().heldSprings);
    if (!pressed || !pressed->angles || !transition.leadsFromAnEnd()) return false;
    return *pressed->angles == (transition.leadsFromStart() ? *table.current().from : *table.current().to);
}

bool Legs::Intent::isTurnedTo(const Transition& transition) const {
    // A hand that turns it back leads a little onwards, too.
    if (transition.goesOnwards && headsInto(transition)) return true;
    const float turn = part.getTouchRotateDelta() * (table.current().turnsDown() ? -1.0f : 1.0f);
    return transition.leadsFromStart() ? turn < 0 : turn > 0;
}

bool Legs::Intent::isJustOff(const Transition& transition) const {
    return transition.place == Transition::zone && (!table.hand.hasBeenClear() || table.hand.isTakenAway());
}

bool Legs::Intent::isCarriedPast(const Transition& transition) const {
    constexpr float kSeenAlong = 0.5f;
    if (transition.place != Transition::zone || !table.hand.isTakenAway() || transition.to != table.cameFrom)
        return false;
    // One looks into a way that rises from the table: there no push tells whether the hand wants it back.
    const Vec3 wanted = table.pushFor(transition);
    const bool isTellingPush = glm::length(Vec2(wanted.x, wanted.z)) > kSeenAlong;
    // Held still where it came off it only trembles.
    const bool trembles = !table.hand.hasBeenClear() && glm::length(part.moveDelta) < kHandTremblesInAPass;
    return !isTellingPush || trembles || part.headsFor(wanted) < kHandReturns || !isLinedUp(transition);
}

bool Legs::Intent::isPushedAlong(const Transition& transition) const {
    const Vec3 wanted = table.pushFor(transition);
    // Carried past its way in at a flat angle it is meant for somewhere else: there it has to be let go.
    const float least = isJustOff(transition)                  ? kHandInsists
                        : transition.place == Transition::zone ? kHandLeads
                                                               : 0;
    return wanted == Vec3(0) || part.pushAlong(wanted) > glm::length(part.moveDelta) * least;
}

bool Legs::Intent::isPushedTo(const Transition& transition) const {
    const Object* path = table.current().path();
    const float push = part.pushAlong(part.alongPath(path));
    return transition.leadsFromStart() ? push < 0 : push > 0;
}

bool Legs::Intent::isPushedAsideAt(const Transition& transition, float end) const {
    constexpr float kAside = 0.5f;
    if (!part.touchedDown || transition.pushes.empty()) return false;
    const Quat turn = part.object->parent()->rotation();
    const Vec3 along = glm::inverse(turn) * normalised(part.alongPath(table.current().path()));
    const float back = part.headsFor(turn * along * (end > 0 ? -1.0f : 1.0f));
    const auto isAside = [&](Vec3 push) {
        return std::abs(glm::dot(push, along)) < kAside && part.headsFor(turn * push) > back;
    };
    return std::ranges::all_of(transition.pushes, isAside) &&
           std::abs(table.progress() - end) < kAsGoodAsThere;
}

bool Legs::Intent::isLinedUp(const Transition& transition) const {
    const Ray look = part.camera().rayThrough(Vec2(part.camera().toScreen(part.object->position())));
    const Vec3 aside = normalised(glm::cross(look.direction, table.pushFor(transition)));
    return std::abs(glm::dot(look.origin - table.zoneOf(transition)->object->position(), aside)) < kInLine;
}

bool Legs::Intent::draws(const DetailController& other) const {
    return std::ranges::any_of(std::array{&part, &other}, [&](const DetailController* one) {
        return one->touchedDown && one->draggedBy() >= kHandTrembles && other.way().isWayOff(one->drag());
    });
}

const Transition* Legs::Intent::wayFree() const {
    const auto frees = [this](const Transition& transition) {
        return transition.from == table.now &&
               (isDrawnPast(transition) || isLedAsideFrom(transition) || isDrawnAslant(transition) ||
                isLedRoundCornerOf(transition)) &&
               table.isAllowed(transition);
    };
    const auto found = std::ranges::find_if(table.links, frees);
    return found == table.links.end() ? nullptr : &*found;
}

bool Legs::Intent::isDrawnPast(const Transition& frees) const {
    if (!frees.freesWhenDrawn || !part.touchedDown || table.hand.isPuttingOn() ||
        glm::length(part.drag()) < kHandMeansIt)
        return false;
    const auto isDrawn = [drag = normalised(part.drag())](Vec3 direction) {
        return glm::dot(drag, DetailController::seenWay(direction)) > kHandLeads;
    };
    const std::optional<Vec3> exit = exitFromWeapon();
    if (!exit || !isDrawn(*exit - part.object->position())) return false;
    // Where it can slide with the hand that does it itself.
    const Leg& leg = *table.at(frees.from);
    const float other = frees.leadsFromStart() ? 1.0f : 0.0f;
    return leg.turns != Leg::none ||
           !isDrawn(table.spot(leg, 1 - other).position - table.spot(leg, other).position);
}

bool Legs::Intent::isLedAsideFrom(const Transition& out) const {
    if (!out.goesWhenLedAside || !part.touchedDown || table.hand.isPuttingOn()) return false;
    const Vec3 drag = part.drag();
    const Object* path = table.current().path ? table.current().path() : nullptr;
    if (!path) return glm::length(drag) > kHandLeadsAside;
    const Vec3 direction = DetailController::seenWay(part.alongPath(path));
    return glm::length(drag - direction * glm::dot(drag, direction)) > kHandLeadsAside;
}

bool Legs::Intent::isDrawnAslant(const Transition& next) const {
    const Leg& leg = table.current();
    const Vec3 drag = part.led();
    const float drawn = glm::length(drag);
    if (!part.touchedDown || table.hand.isPuttingOn() || drawn < kHandMeansIt ||
        table.acting(leg.heldSprings) || outwards(leg) != &next)
        return false;
    const Vec3 come = part.followed();
    const Vec3 whole = come + *exitFromWeapon() - part.object->position();
    // A lid that stands open can't be turned further, and is lifted off any way; but not a bolt that has just
    // been pushed home as far as that. What is out of its seat comes by a clear pull any way but back.
    const bool isPushedHome = next.to == table.cameFrom && !table.at(next.to)->isLoose;
    const bool isOpen = leg.turns != Leg::none && !isPushedHome && table.isReached(next);
    if (leg.turns != Leg::none && !isOpen) {  // who turns it home doesn't want it off
        const Vec3 turn = DetailController::seenWay(part.leverWay(*leg.from, *leg.to));
        const Vec3 home = next.leadsFromStart() ? turn : -turn;
        if (glm::dot(drag, home) > drawn * kHandLeadsAslant) return false;
    }
    const bool isFree = leg.number != table.first() && drawn > kHandLeadsAside;
    const float least = isOpen ? -1 : isFree ? -kHandLeadsAslant : kHandLeadsAslant;
    return glm::dot(drag, DetailController::seenWay(whole)) >= drawn * least &&
           drawn > seenLength(come) + leftOutwards();
}

float Legs::Intent::leftOutwards() const {
    const auto off = std::ranges::find_if(table.legs, &Leg::isLoose);
    float left = 0;
    Vec3 place = part.object->position();
    for (const Transition* next : table.route(table.now, off->number)) {
        const Leg& leg = *table.at(next->from);
        const float from = leg.number == table.now ? table.progress() : 0;
        const float exit = table.exitOf(*next, from);
        if (leg.turns != Leg::none)
            left += seenLength(part.leverWay(*leg.from, *leg.to)) * std::abs(exit - from);
        const Vec3 there = table.spot(leg, exit).position;
        left += seenLength(there - std::exchange(place, there));
    }
    return left;
}

bool Legs::Intent::isLedRoundCornerOf(const Transition& transition) const {
    const Leg& leg = table.current();
    const bool slides = leg.turns == Leg::none && leg.path && leg.path()->child(0);
    const bool isCorner = transition.goesOnwards || transition.goesOnlyOnwards;
    if (!isCorner || !part.touchedDown || !slides || !transition.leadsFromAnEnd()) return false;
    // Where the hand can draw it along this leg it does that.
    const Vec3 along = part.alongPath(leg.path());
    const float left = std::abs(table.exitOf(transition, table.progress()) - table.progress());
    const float most =
        std::max(kNearlyAtCorner, kCutsCorner / part.object->scene().scale / glm::length(along));
    const Vec3 onwards =
        transition.pushes.empty() ? table.wayInto(*table.at(transition.to)) : table.pushFor(transition);
    return left > 0 && left < most && part.headsFor(onwards) > kHandGoesStraight &&
           std::abs(part.headsFor(along)) < kHandLeads;
}

bool Legs::Intent::isStillOverWayIn() const {
    return std::ranges::any_of(table.links, [this](const Transition& transition) {
        return table.at(transition.from)->isLoose && transition.place == Transition::zone &&
               table.isOverWayIn(transition, false, part.placeInHand());
    });
}

bool Legs::Intent::isNearestWayIn(const Transition& transition) const {
    const auto beside = [this](const Transition& way) {
        return seenBeside(table.zoneOf(way)->object->position(), part.object->position(), part.camera());
    };
    return std::ranges::none_of(table.links, [&](const Transition& other) {
        return other.from == transition.from && other.place == Transition::zone &&
               beside(other) < beside(transition) && table.isAllowed(other) && table.isReached(other);
    });
}

std::optional<Legs::Glide> Legs::Intent::goesOn() const {
    // What a hand is putting on goes home by itself until it has been there.
    if (table.hand.isPuttingOn()) return table.hand.isPutOn() ? std::nullopt : nearlyDrawnTo();
    // It may only have tried what the part does, and a lesson would end by that, or by the shot when a handle
    // lets its slide close.
    const Leg& leg = table.current();
    const bool goesBack =
        leg.turns == Leg::none && leg.path && (leg.pusher || table.restOn(table.place()) < table.progress());
    if (goesBack && part.game->fingers()->isUnasked(part)) return Glide{true};
    if (const Transition* transition = wayOut(table.place()); transition && !isLedBackFrom(*transition))
        return Glide{transition->leadsFromStart(), transition, true};
    if (const std::optional<Glide> over = overToRest()) return over;
    const Transition* transition = wayTurned();
    if (!transition) transition = wayToCatch();
    return transition ? Glide{transition->leadsFromStart(), transition} : nearlyDrawnTo();
}

const Transition* Legs::Intent::nextOutwards(const Leg& leg) const {
    const bool slides = leg.turns == Leg::none && !leg.isLoose && leg.path && leg.path()->child(0);
    return slides ? outwards(leg) : nullptr;
}

const Transition* Legs::Intent::outwards(const Leg& leg) const {
    const auto off = std::ranges::find_if(table.legs, &Leg::isLoose);
    if (leg.isLoose || off == table.legs.end()) return nullptr;
    const std::vector<const Transition*> route = table.route(leg.number, off->number);
    const auto leadsOn = [&](const Transition& transition) {
        const bool isAside = (!transition.pushes.empty() && !transition.freeNeedsNoPush) ||
                             transition.hold == Transition::onlyFree || transition.isOnRelease;
        return transition.from == leg.number && transition.to == route.front()->to &&
               transition.leadsFromAnEnd() && !isAside && table.isAllowed(transition);
    };
    const auto found = route.empty() ? table.links.end() : std::ranges::find_if(table.links, leadsOn);
    return found == table.links.end() ? nullptr : &*found;
}

const Transition* Legs::Intent::wayOut(Place from) const {
    const Leg& leg = *from.leg;
    const Transition* transition = nextOutwards(leg);
    if (!transition) return nullptr;
    const float exit = table.exitOf(*transition, from.fraction);
    const float left = std::abs(exit - from.fraction);
    // Where a spring takes it out, that has its own say on how near is near enough.
    {
        const Imagining isThere(table, {&leg, exit});
        const Spring* spring = table.acting(leg.freeSprings);
        if (spring && !spring->angles && (spring->speed < 0) == transition->leadsFromStart()) return nullptr;
    }
    const bool isNearlyOff = table.at(transition->to)->isLoose && left < nearlyThere(*leg.path());
    const bool isDrawnOn = left < std::abs(exit - table.takenFrom);
    return isNearlyOff || (isDrawnOn && isClearlyOnItsWay(from)) ? transition : nullptr;
}

bool Legs::Intent::isLedBackFrom(const Transition& out) const {
    const float back = table.turnedAt - table.progress();
    return (out.leadsFromStart() ? -back : back) > kHandNudges;
}

std::optional<Vec3> Legs::Intent::exitFromWeapon() const {
    const auto out = std::ranges::find_if(table.links, [this](const Transition& transition) {
        return !table.at(transition.from)->isLoose && table.at(transition.to)->isLoose;
    });
    if (out == table.links.end()) return std::nullopt;
    return table.spot(*table.at(out->from), table.exitOf(*out, 0)).position;
}

bool Legs::Intent::isClearlyOnItsWay(Place from) const {
    const Leg& leg = *from.leg;
    // What works itself out is held until it has.
    const bool worksOut = std::ranges::any_of(
        leg.heldSprings, [](const Spring& spring) { return spring.angles || spring.speed > 0; });
    if ((leg.number == table.first() && !leg.slipsOff()) || worksOut) return false;
    const Vec3 end = *exitFromWeapon();
    const float whole = glm::distance(table.spot(table.legs.front(), 0).position, end);
    const float left = glm::distance(table.spot(leg, from.fraction).position, end);
    const bool fallsBack = leg.fallsHome || table.acting(leg.freeSprings);
    return left < whole * (fallsBack ? kMostLeftWhereItFallsBack : kMostLeftToComeOff);
}

const Transition* Legs::Intent::wayTurned() const {
    if (table.current().turns == Leg::none || !table.comesOff()) return nullptr;
    const auto isNearlyThere = [&](const Transition& transition) {
        if (transition.from != table.now || !transition.leadsFromAnEnd()) return false;
        const bool isAside = !transition.pushes.empty() || transition.hold == Transition::onlyFree ||
                             transition.goesOnlyOnwards;
        const float left = table.exitOf(transition, table.progress()) - table.progress();
        const float turned = table.progress() - table.takenFrom;
        const bool isThatWay = left * turned >= 0;  // and not right past it
        return !isAside && isThatWay && std::abs(left) < kNearlyTurned &&
               std::abs(left + turned) > kHandHasTurned && table.isAllowed(transition);
    };
    const auto found = std::ranges::find_if(table.links, isNearlyThere);
    return found == table.links.end() ? nullptr : &*found;
}

std::optional<Legs::Glide> Legs::Intent::overToRest() const {
    const Leg& leg = table.current();
    // One that has come to a rest in this hand, and slipped past it, stays there.
    if (leg.turns == Leg::none || part.isTakenAgain || !part.isMeantToMove()) return std::nullopt;
    // A small lever is over before a hand has gone that far.
    const Vec3 held = part.heldAt();
    const float whole = seenLength(part.leverWay(*leg.from, *leg.to, &held));
    const float least = table.comesOff() ? kHandTells : std::min(kHandTells, whole * kHandHasTurned);
    if (part.draggedBy() < least) return std::nullopt;
    const float turned = table.progress() - table.takenFrom;
    for (const Transition& transition : table.links) {
        const Leg& next = *table.at(transition.to);
        const bool clicksOver = transition.from == table.now && next.from == leg.from && next.to == leg.to &&
                                transition.pushes.empty() && transition.hold != Transition::onlyFree;
        if (!clicksOver || !table.isAllowed(transition)) continue;
        const float over = table.exitOf(transition, table.progress()) - table.takenFrom;
        if (turned * over > 0 && std::abs(turned) > std::abs(over) * kHandHasTurned)
            return Glide{over < 0, &transition};
    }
    return std::nullopt;
}

std::optional<Legs::Glide> Legs::Intent::whereAsked() const {
    const std::optional<int> asked = part.game->fingers()->askedOf(part);
    return asked ? overTo(*asked) : std::nullopt;
}

std::optional<Legs::Glide> Legs::Intent::overTo(int rest) const {
    const std::vector<const Transition*> route = table.route(table.now, rest);
    const auto slides = [this](const Leg& leg) {
        return leg.isLoose || (leg.turns == Leg::none && leg.path && leg.path()->child(0));
    };
    const auto leadsOver = [&](const Transition* next) {
        const Leg& leg = *table.at(next->from);
        return !slides(leg) && leg.heldSprings.empty() && !(table.comesOff() && slides(*table.at(next->to)));
    };
    if (route.empty() || !std::ranges::all_of(route, leadsOver)) return std::nullopt;
    const auto isNext = [&](const Transition& transition) {
        return transition.from == table.now && transition.to == route.front()->to &&
               transition.hold != Transition::onlyFree && table.isAllowed(transition);
    };
    const auto next = std::ranges::find_if(table.links, isNext);
    if (next == table.links.end()) return std::nullopt;
    return Glide{table.exitOf(*next, table.progress()) < table.progress(), &*next, false, rest};
}

const Transition* Legs::Intent::wayToCatch() const {
    const Leg& leg = table.current();
    if (leg.turns != Leg::none || !leg.path || !leg.path()->child(0)) return nullptr;
    const auto isNearlyCaught = [&](const Transition& transition) {
        if (transition.from != table.now || transition.place != Transition::beyondPoint ||
            !transition.pushes.empty())
            return false;
        const float here = table.progress();
        const float there = table.exitOf(transition, here);
        return here - table.takenFrom > kHandHasDrawn && there - here < kNearlyHeld * there &&
               table.isAllowed(transition) &&
               table.wayToRest({table.at(transition.to), there}).back().leg == table.at(transition.to);
    };
    const auto found = std::ranges::find_if(table.links, isNearlyCaught);
    return found == table.links.end() ? nullptr : &*found;
}

std::optional<Legs::Glide> Legs::Intent::nearlyDrawnTo() const {
    constexpr float kStays = 0.99f;
    const Leg& leg = table.current();
    const Object* path = leg.turns == Leg::none && !leg.isLoose && leg.path ? leg.path() : nullptr;
    const bool isPushedBack = leg.pusher && table.restOn({&leg, 1}) < kStays;
    const bool isMovedByOthers =
        table.acting(leg.freeSprings) || (leg.driver && leg.isDriven()) || isPushedBack;
    if (!path || !path->child(0) || isMovedByOthers) return std::nullopt;
    const float drawn = table.progress() - table.takenFrom;
    const float left = drawn > 0 ? 1 - table.progress() : table.progress();
    // It need not go far where it was near already.
    const bool isMeant =
        std::abs(drawn) > kHandHasDrawn || (std::abs(drawn) > kHandNudges && std::abs(drawn) > 2 * left);
    if (!isMeant || left > nearlyThere(*path)) return std::nullopt;
    // A spring that acts there has its own say on how near is near enough.
    const Imagining isThere(table, {&leg, drawn > 0 ? 1.0f : 0.0f});
    return table.acting(leg.freeSprings) ? std::nullopt : std::optional(Glide{drawn < 0});
}

bool Legs::Intent::isPutDownFor(const Transition& transition) const {
    constexpr float kStraight = 0.95f;
    // One that is only touched stays where it lies, though the grasp may move it towards its place.
    const Handling& hand = table.hand;
    // Who takes a magazine out, looks at it and puts it back doesn't let it go meanwhile. In other games he
    // may want it off.
    const bool isLookedAt = part.game->isFiringGame() && part.supply() && !part.hangsBeside();
    const auto beside = [&] {
        const float fromSeat = besideSeatOf(transition);
        if (isSeenFree(part, kBesideAll)) return fromSeat;
        return table.isReached(transition) ? 0 : std::min(fromSeat, besideWayHome(transition));
    };
    if (isLookedAt && hand.isBroughtBack(beside())) return true;
    const float carried = glm::length(part.drag());
    if (carried < kHandTrembles) return false;
    const bool isCarried = !hand.isTakenAway() && carried > kHandMeansIt;
    // A cartridge may have lain right beside: whoever carries it there wants it in.
    const bool isCartridge = isCarried && part.object->tag == "bulletShell";
    // What is only moved aside goes on right over its seat alone.
    if (!part.isCarried() && !table.legs.front().isLoose)
        return isPutInSeat(transition) && besideSeatOf(transition) < kOverSeat;
    const bool isOnItsWay = isCarried && hand.isBroughtTo(besideWayHome(transition));
    const bool isOnWayIn = ((hand.isBrought() || isCartridge) && table.isReached(transition)) || isOnItsWay;
    // What is drawn farther off, straight along its way, isn't to go in there; but what lay beyond its place.
    const Vec3 inwards = DetailController::seenWay(table.pushFor(transition));
    const bool isNearer =
        besideSeatOf(transition) < besideSeatOf(transition, part.placeAsDrawn() - part.drag());
    const bool isLedOff =
        !isCartridge && glm::dot(normalised(part.drag()), inwards) < -kStraight && !(isOnItsWay && isNearer);
    // Who puts the weapon together wants it in; who plays freely may only lay it aside.
    const bool isLaidAside = part.game->isFiringGame() && !isCartridge && isSeenFree(part, kBesideAll);
    return isPutInSeat(transition) || (isOnWayIn && !isLedOff && !isLaidAside);
}

float Legs::Intent::besideNearestSeat() const {
    float nearest = std::numeric_limits<float>::max();
    for (const Transition& transition : table.links) {
        if (transition.from == table.now && transition.place == Transition::zone)
            nearest = std::min(nearest, besideSeatOf(transition));
    }
    return nearest;
}

float Legs::Intent::besideSeatOf(const Transition& transition) const {
    return besideSeatOf(transition, part.object->position());
}

float Legs::Intent::besideSeatOf(const Transition& transition, Vec3 place) const {
    constexpr float kNowhere = std::numeric_limits<float>::max();
    if (table.legs.front().isLoose) return kNowhere;  // a cartridge has no seat of its own
    const std::vector<const Transition*> home = table.route(transition.to, table.first());
    const bool isElsewhere =
        std::ranges::any_of(home, [this](const Transition* next) { return table.at(next->to)->isLoose; });
    const Leg& seat = isElsewhere ? *table.at(transition.to) : table.legs.front();
    if (!seat.path && !seat.pivot) return kNowhere;
    return seenBeside(table.spot(seat, 0).position, place, part.camera());
}

float Legs::Intent::besideWayHome(const Transition& transition) const {
    constexpr int kPlaces = 8;
    float nearest = std::numeric_limits<float>::max();
    std::vector<const Transition*> home = table.route(transition.to, table.first());
    home.insert(home.begin(), &transition);
    // A cartridge is home as far in as it goes.
    for (const Transition& next : table.links) {
        if (table.legs.front().isLoose && next.from == home.back()->to) home.push_back(&next);
    }
    for (const Transition* next : home) {
        const Leg& leg = *table.at(next->to);
        if (leg.isLoose) break;
        if (!leg.pivot && (!leg.path || !leg.path()->child(0))) continue;
        for (int place = 0; place <= kPlaces; ++place)
            nearest = std::min(nearest, besidePlaceOn(leg, static_cast<float>(place) / kPlaces));
    }
    return nearest;
}

float Legs::Intent::besidePlaceOn(const Leg& leg, float fraction) const {
    const Legs::Spot there = table.spot(leg, fraction);
    const Object& object = *part.object;
    // Where it has turned in the hand, or turns as it goes home, that has aimed by how it lay, or by the
    // point that it holds.
    const Vec3 grip = glm::inverse(object.rotation()) * (part.heldAt() - object.position());
    const Quat turn = part.carrierOn(leg)->rotation() * fromEuler(there.angles);
    return std::min({seenBeside(there.position, object.position(), part.camera()),
                     seenBeside(there.position, part.heldAt(), part.camera()),
                     seenBeside(there.position, part.placeAsDrawn(), part.camera()),
                     seenBeside(there.position + turn * grip, part.heldAt(), part.camera())});
}

Handling::Look Legs::Intent::look() const {
    constexpr float kHome = 0.01f;
    Handling::Look seen{.isHeld = part.isInHand(), .isLoose = table.current().isLoose, .fromHome = -1};
    if (!seen.isLoose) {
        const bool glidesHome =
            table.current().turns == Leg::none && table.current().path && table.current().path()->child(0);
        seen.isHome = table.now == table.first() && !(glidesHome && table.progress() > kHome);
        return seen;
    }
    const Vec3 place = part.object->position();
    seen.isOverWayIn =
        !table.hand.hasBeenClear() && std::ranges::any_of(table.links, [this](const Transition& transition) {
            return transition.from == table.now && transition.place == Transition::zone &&
                   table.isOverWayIn(transition, false);
        });
    if (!seen.isHeld) return seen;
    seen.fromExit = seenBeside(table.cameOffAt, place, part.camera());
    seen.fromHome = table.legs.front().isLoose
                        ? std::numeric_limits<float>::max()
                        : seenBeside(table.spot(table.legs.front(), 0).position, place, part.camera());
    for (const Transition& transition : table.links) {
        if (transition.from != table.now || transition.place != Transition::zone) continue;
        const Vec3 entry = table.zoneOf(transition)->object->position();
        seen.fromHome = std::min(seen.fromHome, seenBeside(entry, place, part.camera()));
    }
    seen.fromSeat = besideNearestSeat();
    seen.isMeantToMove = part.isMeantToMove();
    return seen;
}
