// What the table foretells of a part's way: the tutorial's ghosts go it, and the finger that tests the
// weapon.
#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "core/parts/foretold.h"
#include "core/parts/hand.h"
#include "core/parts/intent.h"
#include "engine/scene/scene.h"

namespace {

constexpr float kFullTurn = 360;

// At which share of a leg's turn it has these angles.
float shareOfTurn(const Leg& leg, const Vec3& angles) {
    const float whole = (*leg.to)[leg.axis] - (*leg.from)[leg.axis];
    if (whole == 0) return 0;
    float turned = angles[leg.axis] - (*leg.from)[leg.axis];
    turned -= kFullTurn * std::round((turned - whole / 2) / kFullTurn);
    return clamp01(turned / whole);
}

bool isPath(const Leg& leg) {
    return leg.path && leg.path()->child(0);
}

}  // namespace

Legs::Imagining::Imagining(const Legs& itsLegs, Place place)
    : legs(itsLegs.part.way()), path(legs.part.moveBoundsObj), before(legs.imagined) {
    legs.imagined = place;
    if (place.leg->path) legs.part.moveBoundsObj = place.leg->path();
}

Legs::Imagining::~Imagining() {
    legs.imagined = before;
    legs.part.moveBoundsObj = path;
}

std::optional<int> Legs::imaginedState() const {
    const bool tellsState = imagined && part.standing() == standsOn->state;
    return tellsState ? std::optional(imagined->leg->state) : std::nullopt;
}

float Legs::exitOf(const Transition& transition, float here) const {
    const Leg& leg = *at(transition.from);
    switch (transition.place) {
        case Transition::start:
            return 0;
        case Transition::end:
            return 1;
        case Transition::lessThan:
            return std::min(here, transition.fraction);
        case Transition::moreThan:
            return std::max(here, transition.fraction);
        case Transition::beyondPoint:
            return std::max(here, clamp01(part.shareOfPath(leg.path(), (*transition.point)->position())));
        case Transition::beyondPose:
        case Transition::beforePose:
            return leg.turns != Leg::none || leg.tilts ? shareOfTurn(leg, *transition.limit) : here;
        default:
            return here;
    }
}

float Legs::surelyPast(const Transition& transition, float exit) const {
    constexpr float kPast = 0.2f;  // units, or a share of the turn
    const Leg& leg = *at(transition.from);
    float past = kPast;
    if (leg.turns == Leg::none && isPath(leg))
        past /= glm::distance(leg.path()->position(), leg.path()->child(0)->position());
    switch (transition.place) {
        case Transition::moreThan:
        case Transition::beyondPoint:
            return clamp01(exit + past);
        case Transition::lessThan:
            return clamp01(exit - past);
        case Transition::beyondPose:
        case Transition::beforePose: {
            if (leg.turns == Leg::none) return exit;
            const bool isRising = (*leg.to)[leg.axis] > (*leg.from)[leg.axis];
            return clamp01(exit + (isRising == (transition.place == Transition::beyondPose) ? past : -past));
        }
        default:
            return exit;
    }
}

float Legs::entryOf(const Transition& transition, const Spot& exit) const {
    const Leg& next = *at(transition.to);
    if (next.isLoose) return 0;
    if (next.turns != Leg::none) {
        const bool isPosed = transition.takesPose || at(transition.from)->isLoose;
        return shareOfTurn(next,
                           isPosed ? entryPose(next, std::max(transition.placedAt, 0.0f)) : exit.angles);
    }
    if (transition.placedAt >= 0) return transition.placedAt;
    return isPath(next) ? clamp01(part.shareOfPath(next.path(), exit.position)) : 0;
}

int Legs::stopsBetween(Place from, float to) const {
    constexpr float kTouching = 1e-3f;
    const Imagining there(*this, from);
    int count = 0;
    for (const Leg::Stop& stop : from.leg->stops) {
        const float at = *stop.fraction;
        const bool isInBetween = stop.isRear ? from.fraction <= at + kTouching && to > at + kTouching
                                             : from.fraction >= at - kTouching && to < at - kTouching;
        if (isInBetween) count += (!stop.when).missing(&part);
    }
    return count;
}

int Legs::hindrancesTo(int leg, float fraction) const {
    const Place here = place();
    const std::vector<const Transition*> all = route(here.leg->number, leg);
    if (all.empty() && here.leg->number != leg) return 0;
    const float exit = !all.empty()    ? exitOf(*all.front(), here.fraction)
                       : fraction >= 0 ? fraction
                                       : here.fraction;
    // What shortens its travel a little keeps it from nothing there.
    constexpr float kNearlyAll = 0.9f;
    if (all.empty() && here.fraction < kNearlyAll) return stopsBetween(here, std::min(exit, kNearlyAll));
    int count = stopsBetween(here, exit);
    if (all.empty()) return count;
    const std::vector<Place> ahead = wayTo(here, leg, fraction, false);
    for (size_t i = 1; i < ahead.size(); ++i) {
        const bool isFurtherOn = ahead[i].leg == ahead[i - 1].leg && ahead[i].leg != here.leg;
        if (isFurtherOn) count += stopsBetween(ahead[i - 1], ahead[i].fraction);
    }
    // All the rest is asked as if a hand had led it there.
    const Foretold there(part, {here.leg, exit}, true);
    for (const Transition& transition : links) {
        const bool isAtOnce =
            transition.place == Transition::anywhere && !transition.needsPush && transition.pushes.empty();
        if (transition.from == here.leg->number && transition.takesOver && isAtOnce)
            count += missingToKeep(transition);
    }
    for (const Transition* next : all) {
        int least = std::numeric_limits<int>::max();
        for (const Transition& transition : links) {
            if (transition.from != next->from || transition.to != next->to) continue;
            int missing = 0;
            for (const Condition& condition : transition.conditions) {
                const bool isAboutOther = condition.looksAt() && condition.looksAt() != &part;
                if (next == all.front() || isAboutOther) missing += condition.missing(&part);
            }
            least = std::min(least, missing);
        }
        count += least;
    }
    return count;
}

bool Legs::goesAlone(int leg) const {
    const std::vector<const Transition*> all = route(current().number, leg);
    return !all.empty() && all.front()->hold == Transition::onlyFree &&
           all.front()->place == Transition::anywhere && !all.front()->conditions.empty();
}

int Legs::missingToKeep(const Transition& passing) const {
    int least = std::numeric_limits<int>::max();
    for (const Condition& condition : passing.conditions)
        least = std::min(least, condition() ? (!condition).missing(&part) : 0);
    return passing.conditions.empty() ? 0 : least;
}

std::vector<Legs::Place> Legs::wayTo(Place from, int leg, float fraction, bool isSure) const {
    const std::vector<const Transition*> all = route(from.leg->number, leg);
    if (all.empty() && from.leg->number != leg) return {};
    std::vector<Place> places = {from};
    for (const Transition* next : all) {
        Spot exit{part.object->position(), part.object->localEuler()};
        if (const Place here = places.back(); here.leg->isLoose) {
            if (next->place == Transition::zone) exit.position = zoneOf(*next)->object->position();
        } else {
            const float past = exitOf(*next, here.fraction);
            places.push_back({here.leg, isSure ? surelyPast(*next, past) : past});
            exit = spot(*here.leg, places.back().fraction);
        }
        places.push_back({at(next->to), entryOf(*next, exit)});
    }
    const Place entry = places.back();
    if (entry.leg->isLoose) return places;
    const bool isLetGo = !all.empty() && all.back()->letsGo;
    if (fraction >= 0) {
        places.push_back({entry.leg, fraction});
    } else if (!isLetGo && !all.empty()) {
        places.push_back({entry.leg, pushedOn(entry)});
    }
    return places;
}

float Legs::pushedOn(Place entry) const {
    const Leg& leg = *entry.leg;
    if (leg.isLoose) return entry.fraction;
    const Imagining there(*this, entry);
    const bool isMovedOn = leg.pusher || (leg.driver && leg.isDriven()) || acting(leg.freeSprings);
    if (isMovedOn || !leg.heldSprings.empty()) return entry.fraction;
    // In its place on the weapon it is at the start of its path, unless it would go on from there.
    const bool isHomeAtStart = std::ranges::none_of(links, [&](const Transition& transition) {
        return transition.from == leg.number && goesOnFree(transition, entry.fraction, 0);
    });
    return leg.turns == Leg::none && leg.number == first() && isHomeAtStart ? 0 : entry.fraction;
}

// Where springs take it along that leg: to an end, or to where another one pulls it back.
float Legs::pulledTo(Place place) const {
    constexpr float kLongest = 0.05f;
    constexpr float kExact = 1e-3f;
    const auto pullAt = [&](float fraction) {
        const Imagining there(*this, {place.leg, fraction});
        const Spring* spring = acting(place.leg->freeSprings);
        return !spring || spring->angles ? 0 : std::copysign(1.0f, spring->speed);
    };
    const float pull = pullAt(place.fraction);
    for (float step = kLongest; pull != 0;) {
        const float moved = clamp01(place.fraction + pull * step);
        const bool goesOn = pullAt(moved) == pull;
        if (moved == place.fraction || (!goesOn && step < kExact)) return moved;
        if (goesOn) place.fraction = moved;
        if (!goesOn) step /= 2;
    }
    return place.fraction;
}

// Where a part comes to rest on that leg.
float Legs::restOn(Place place) const {
    const Leg& leg = *place.leg;
    const Imagining there(*this, place);
    const bool isDriven = leg.driver && leg.isDriven();
    // What drives it is home in the end.
    if (leg.driver && leg.number == first() && (isDriven || acting(leg.freeSprings))) return 0;
    if (isDriven) return clamp01(leg.driver());
    if (const DetailController* pusher = leg.pusher ? leg.pusher() : nullptr) {
        // As far as that one comes back by itself.
        const Legs& other = pusher->way();
        const Place last = other.wayToRest({other.at(other.first()), 1}).back();
        if (last.leg->isLoose) return place.fraction;
        const float open = glm::distance(other.spot(*last.leg, last.fraction).position,
                                         other.spot(*other.at(other.first()), 0).position);
        const Object* path = leg.path();
        return std::min(place.fraction, open / glm::distance(path->position(), path->child(0)->position()));
    }
    const Spring* spring = acting(leg.freeSprings);
    if (!spring) return place.fraction;
    float rest = place.fraction;
    if (!spring->angles) {
        rest = pulledTo(place);
    } else if (leg.turns != Leg::none) {
        rest = shareOfTurn(leg, *spring->angles);
    }
    constexpr float kTouching = 1e-4f;
    for (const Leg::Stop& stop : leg.stops) {
        const float at = *stop.fraction;
        const bool isInBetween = stop.isRear ? place.fraction <= at + kTouching && rest > at
                                             : place.fraction >= at - kTouching && rest < at;
        if (isInBetween && stop.when()) rest = at;
    }
    return rest;
}

bool Legs::goesOnFree(const Transition& transition, float from, float rest) const {
    constexpr float kThere = 1e-3f;
    if (transition.hold == Transition::onlyHeld || transition.isOnRelease ||
        transition.place == Transition::zone)
        return false;
    // What it asks may not be known yet.
    if (transition.place == Transition::anywhere)
        return transition.hold == Transition::onlyFree && transition.conditions.empty() &&
               transition.pushes.empty();
    const Leg& leg = *at(transition.from);
    const Imagining there(*this, {&leg, rest});
    if (std::abs(exitOf(transition, rest) - rest) > kThere || !isAllowed(transition)) return false;
    const bool needsPush = transition.needsPush && leg.turns == Leg::none;
    if (transition.freeNeedsNoPush || (transition.pushes.empty() && !needsPush)) return true;
    const Vec3 moved = spot(leg, rest).position - spot(leg, from).position;
    const Quat back = glm::inverse(part.carrierOn(leg)->rotation());
    if (!transition.pushes.empty())
        return std::ranges::all_of(transition.pushes,
                                   [&](Vec3 axis) { return glm::dot(back * moved, axis) > 0; });
    const bool isTowardsStart =
        transition.place == Transition::start || transition.place == Transition::lessThan;
    // At the end already, a spring still presses it on.
    const Spring* spring = acting(leg.freeSprings);
    const float way = rest != from ? rest - from : spring && !spring->angles ? spring->speed : 0;
    return isTowardsStart ? way < 0 : way > 0;
}

std::vector<Legs::Place> Legs::wayToRest(Place from, bool isDrawn) const {
    std::vector<Place> places = {from};
    for (const Transition* out = isDrawn ? Intent(*this).wayOut(from) : nullptr; out;) {
        const Place exit{places.back().leg, exitOf(*out, places.back().fraction)};
        const Leg& next = *at(out->to);
        places.insert(places.end(), {exit, {&next, entryOf(*out, spot(*exit.leg, exit.fraction))}});
        out = Intent(*this).nextOutwards(next);
        if (!out) return places;
    }
    std::vector<int> seen;
    while (!places.back().leg->isLoose && std::ranges::count(seen, places.back().leg->number) == 0) {
        const Place here = places.back();
        seen.push_back(here.leg->number);
        const float rest = restOn(here);
        const auto goOnFrom = [&](float fraction) {
            const auto next = std::ranges::find_if(links, [&](const Transition& transition) {
                // A spring takes it away from the end of its path before it could go on from there.
                const bool isAtEnd =
                    transition.place == Transition::start || transition.place == Transition::end;
                return transition.from == here.leg->number && !(isAtEnd && fraction != rest) &&
                       goesOnFree(transition, here.fraction, fraction);
            });
            if (next != links.end())
                places.push_back({at(next->to), entryOf(*next, spot(*here.leg, fraction))});
            return next != links.end();
        };
        if (goOnFrom(here.fraction)) continue;
        if (rest != here.fraction) places.push_back({here.leg, rest});
        if (goOnFrom(rest)) continue;
        // A lever's travel may be shortened as long as something stands in its way, but not its rest.
        const Leg& leg = *here.leg;
        const Imagining there(*this, places.back());
        const Spring* spring = acting(leg.freeSprings);
        if (leg.turns != Leg::none && leg.held && spring && spring->angles == leg.held)
            places.push_back({here.leg, kAtRest});
    }
    return places;
}

bool Legs::canFollow(Vec3 drag) const {
    constexpr float kRoom = 1e-3f;
    if (isEmpty()) return false;
    const Leg& leg = current();
    if (leg.isLoose || acting(leg.heldSprings)) return true;
    const auto leads = [&](Vec3 direction) {
        return direction != Vec3(0) &&
               glm::dot(normalised(drag), DetailController::seenWay(direction)) > kHandLeads;
    };
    const auto isStopped = [&](bool isRear) {
        const float here = progress();
        return (isRear ? 1 - here : here) < kRoom ||
               std::ranges::any_of(leg.stops, [&](const Leg::Stop& stop) {
                   return stop.isRear == isRear && std::abs(here - *stop.fraction) < kRoom && stop.when();
               });
    };
    Vec3 onwards(0);
    if (leg.turns != Leg::none) {
        onwards = part.leverWayFor(drag, leg.axis, *leg.from, *leg.to, progress());
    } else if (isPath(leg)) {
        onwards = part.alongPath(leg.path());
    }
    if ((leads(onwards) && !isStopped(true)) || (leads(-onwards) && !isStopped(false))) return true;
    return std::ranges::any_of(links, [&](const Transition& transition) {
        return transition.from == now && leads(pushFor(transition)) && isReached(transition) &&
               isAllowed(transition);
    });
}

bool Legs::slidesStraight(Vec3 drag) const {
    if (isEmpty() || current().turns != Leg::none || !isPath(current())) return false;
    const Leg& leg = current();
    const Vec3 along = DetailController::seenWay(part.alongPath(leg.path()));
    return std::abs(glm::dot(normalised(drag), along)) > kHandGoesStraight;
}

Vec3 Legs::wayOut() const {
    const auto out = std::ranges::find_if(links, [this](const Transition& transition) {
        return !at(transition.from)->isLoose && at(transition.to)->isLoose;
    });
    if (out == links.end() || !isPath(*at(out->from))) return Vec3(0);
    return normalised(part.alongPath(at(out->from)->path()));
}

bool Legs::isWayOff(Vec3 drag, const Vec3* pressedAt) const {
    const auto off = std::ranges::find_if(legs, &Leg::isLoose);
    return off == legs.end() ? isWayTo(last(), 1, drag, pressedAt)
                             : isWayTo(off->number, -1, drag, pressedAt);
}

bool Legs::isWayOn(Vec3 drag, Vec3 pressedAt) const {
    // What stays on and stands at its end goes no further: the pull is meant for what carries it.
    const bool isAtEnd = !comesOff() && now == last() && progress() > 1 - kAsGoodAsThere;
    return (!isAtEnd && isWayOff(drag, &pressedAt)) || std::ranges::any_of(legs, [&](const Leg& leg) {
               return leg.number != now && isWayTo(leg.number, -1, drag, &pressedAt);
           });
}

bool Legs::isWayTo(int leg, float fraction, Vec3 drag, const Vec3* pressedAt) const {
    const std::vector<Place> ahead = wayTo(place(), leg, fraction);
    for (size_t i = 1; i < ahead.size() && !ahead[i].leg->isLoose; ++i) {
        const Leg& next = *ahead[i].leg;
        // A hand that has drawn it right out still draws.
        const bool isThere = ahead[i - 1].leg == &next && ahead[i - 1].fraction == ahead[i].fraction;
        const Place before = isThere ? Place{&next, 0} : ahead[i - 1];
        // On one path it may click back a little as it comes free: no hand leads it there.
        const bool isClick = before.leg != &next && next.turns == Leg::none && isPath(next) &&
                             isPath(*before.leg) && next.path() == before.leg->path();
        if (isClick) continue;
        const float share = ahead[i].fraction - (before.leg == &next ? before.fraction : 0);
        const Vec3 direction =
            next.turns != Leg::none
                ? part.leverWay(*next.from, *next.to, pressedAt) * share
                : spot(next, ahead[i].fraction).position - spot(*before.leg, before.fraction).position;
        if (direction != Vec3(0) &&
            glm::dot(normalised(drag), DetailController::seenWay(direction)) > kHandLeads)
            return true;
    }
    return false;
}
