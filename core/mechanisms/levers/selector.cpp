/*
 * Moves levers and switches between their resting places, by turning, sliding, clicking or mere
 * touch. `restAt` stores the rests first, since both ways of building the table read them. In
 * every pass the limits are then opened to the full range and narrowed by the stops that hold,
 * before the base class updates the lever. Clicks obey those limits and remember the direction of
 * the last move, whether a hand or a click made it.
 */
#include "core/mechanisms/levers/selector.h"

#include <algorithm>

COMPONENT(LockLever);
COMPONENT(SafetyLever);
COMPONENT(SlidingSwitch);

void TurnLimits::setEnds(const Vec3& end, const Vec3& otherEnd, int axis) {
    least = end;
    most = otherEnd;
    // Whole angles are swapped, but only the chosen axis is sure to be in order afterwards.
    if (least[axis] > most[axis]) std::swap(least, most);
}

// This only narrows the range, so `setEnds` must come first in each pass. With ends 0 and 90 and a
// stop at 30, a lever at 10 gets 0 to 30, and one at 50 gets 30 to 90.
void TurnLimits::heedStops(int axis, const Vec3& now, const Vec3& rest) {
    constexpr float kTouching = 0.01f;  // degrees
    for (const Stop& stop : stops) {
        if (!stop.when()) continue;
        const float at = (*stop.angle)[axis];
        // Right at the stop, tiny errors would decide the side, so the rest it belongs to decides
        // instead. If that rest lies on the stop itself, both lines below apply and the lever is
        // held fast.
        const float here = std::abs(now[axis] - at) < kTouching ? rest[axis] : now[axis];
        if (here <= at) most[axis] = std::min(most[axis], at);
        if (here >= at) least[axis] = std::max(least[axis], at);
    }
}

bool TurnLimits::allows(const Vec3& angle, int axis) const {
    return least[axis] <= angle[axis] && angle[axis] <= most[axis];
}

std::string TurnLimits::told() const {
    std::string all;
    for (const Stop& stop : stops) {
        // The condition is negated because the stop gives way when it no longer holds.
        if (stop.when()) all += "; " + (!stop.when).told();
    }
    return all;
}

int TurnLimits::missing(const Vec3& from, const Vec3& to, int axis) const {
    int all = 0;
    for (const Stop& stop : stops) {
        const float at = (*stop.angle)[axis];
        // A stop at the starting angle counts, one at the goal does not: from 0 to 90, a stop at 0
        // is in the way and one at 90 is not.
        const bool isInBetween = (from[axis] <= at && to[axis] > at) || (from[axis] >= at && to[axis] < at);
        // What no state of a part tells may give way to the hand that turns the lever.
        if (isInBetween && stop.when.looksAt()) all += (!stop.when).missing();
    }
    return all;
}

// `halfWay[i - 1]` lies between rests i - 1 and i. It is only appended to, so this is meant to be
// called once.
void Rests::set(std::vector<Rest> its, int itsAxis) {
    places = std::move(its);
    axis = itsAxis;
    for (size_t i = 1; i < places.size(); ++i)
        halfWay.push_back((*places[i - 1].angle + *places[i].angle) / 2.0f);
}

void Rests::connect(Legs& legs, const TurnLimits& limits, const Clip* on, const Clip* back) {
    for (size_t i = 1; i < places.size(); ++i) {
        // The thresholds go by angle, the sounds by order in the list. For rests at 0 and -40 the
        // second is the lower one, and turning up to -20 leads back to the first.
        const bool isUp = (*places[i].angle)[axis] > (*places[i - 1].angle)[axis];
        const size_t lower = isUp ? i - 1 : i;
        const size_t upper = isUp ? i : i - 1;
        const auto go = [&](size_t from, size_t to) -> Transition& {
            const auto isFree = [this, from, to, &limits] {
                // `2 * from - to` is the neighbour on the other side. It exists whenever it is
                // looked up, because `leads` is already true at both ends of the list. With three
                // rests and the last one barred, a click at the middle one goes back to the first.
                const auto isOpen = [&](size_t place) { return limits.allows(*places[place].angle, axis); };
                // Stopped on the other side it turns round.
                return isOpen(to) && (leads(from, to) || !isOpen(2 * from - to));
            };
            return legs.go(places[from].state, places[to].state)
                .held()
                .orClicked(isFree)
                .letGo()
                .sound(to > from ? on : back)
                .then([this, from, to] { hasGone(from, to); });
        };
        go(lower, upper).turnedTo(halfWay[i - 1]);
        go(upper, lower).turnedShortOf(halfWay[i - 1]);
    }
}

// States are looked up as rests first; a leg that is no rest has nothing in its way here.
int Rests::hindrances(const TurnLimits& limits, int from, int to) const {
    const auto here = std::ranges::find(places, from, &Rest::state);
    const auto there = std::ranges::find(places, to, &Rest::state);
    const bool areRests = here != places.end() && there != places.end();
    return areRests ? limits.missing(*here->angle, *there->angle, axis) : 0;
}

// An end rest has one neighbour, so the direction does not matter there. In between, the click
// carries on the way the last move went.
bool Rests::leads(size_t from, size_t to) const {
    const bool isLast = from < to ? from == 0 : from + 1 == places.size();
    return isLast || (from > to) == goesBack;
}

float Rests::awayFrom(float angle) const {
    float away = 1;
    for (size_t i = 0; i < places.size(); ++i) {
        const float rest = (*places[i].angle)[axis];
        // The last rest has no half-way point after it and uses the one before. For rests at 0, 40
        // and 80, an angle of 30 is 10 from the middle rest with a gap of 20, which gives 0.5.
        // Needs at least two rests, at different angles.
        const float gap = halfWay[std::min(i, halfWay.size() - 1)][axis] - rest;
        away = std::min(away, std::abs((angle - rest) / gap));
    }
    return away;
}

void Selector::snapThrough(Legs& legs) {
    constexpr float kSnap = 720;
    for (const Rest& rest : rests.all()) {
        Leg& leg = legs.leg(rest.state).named(rest.name).pose(*rest.angle);
        if (moveBoundsObj) {
            const bool isFirst = &rest == &rests.all().front();
            // A path offers just two resting ends, which is why `check` reports a sliding selector
            // with more rests.
            leg.along(moveBoundsObj).spring(isFirst ? Spring::toStart(1) : Spring::toEnd(1));
        } else {
            leg.spring(Spring::turnTo(*rest.angle, kSnap));
        }
    }
    const auto go = [&](size_t from, size_t to, const Clip* sound) {
        Transition& next = legs.go(rests.all()[from].state, rests.all()[to].state)
                               .held()
                               .letGo()
                               .sound(sound)
                               .then([this, from, to] { rests.hasGone(from, to); });
        if (goesAtTouch) {
            // A middle rest has ways to both sides and a touch would satisfy either; `leads`
            // leaves one of them open.
            next.when(
                {[this, from, to] { return rests.leads(from, to); }, "the next click takes it elsewhere"});
        } else {
            (from < to ? next.beyond(0.5f) : next.below(0.5f)).orClicked();
        }
    };
    for (size_t i = 1; i < rests.all().size(); ++i) {
        go(i - 1, i, soundToggle);
        go(i, i - 1, soundBack ? soundBack : soundToggle);
    }
}

void Selector::restAt(Legs& legs, const std::vector<Rest>& places) {
    rests.set(places, axis);
    if (goesAtTouch || slides()) return snapThrough(legs);
    limits.setEnds(fromAngle, toAngle, axis);
    // A lever that goes half round is also pushed over straight, across its axis.
    constexpr float kHalfRound = 150;
    const bool isPushedOver = std::abs(toAngle[axis] - fromAngle[axis]) > kHalfRound;
    for (const Rest& rest : places) {
        Leg& leg = legs.leg(rest.state).named(rest.name);
        // About the y axis, 0 to 90 is a plain turn, while 0 to 180 is more than 150 and goes by
        // `lever`.
        if (axis == 1 && !isPushedOver) {
            leg.turning(limits.least, limits.most);
        } else {
            leg.lever(axis, limits.least, limits.most);
        }
        leg.pose(*rest.angle).spring(Spring::turnTo(*rest.angle, 180));
    }
    rests.connect(legs, limits, soundToggle, soundBack ? soundBack : soundToggle);
}

void Selector::onGameStart() {
    DetailFixed::onGameStart();
    rests.forget();
}

void Selector::check(const Complaint& report) {
    DetailFixed::check(report);
    if (slides() && hasPlacesBetween())
        report("it can slide between two places only, and has " + std::to_string(rests.all().size()));
}

void Selector::afterOnUpdate() {
    const auto [end, otherEnd] = ends();
    limits.setEnds(end, otherEnd, axis);
    limits.heedStops(axis, object->localEuler(), *way().current().held);
    DetailFixed::afterOnUpdate();
    // Comes after the base update, so the pin follows the angle the lever has now.
    if (PinObj) PinObj->setInCurrentBoundsPercentPosition(rests.awayFrom(object->localEuler()[axis]));
}

void SlidingSwitch::describe(Legs& legs) {
    legs.leg(off).named("off").along(moveBoundsObj).tilting(1, fromAngle, toAngle).spring(Spring::toStart(1));
    legs.leg(on).named("on").along(moveBoundsObj).tilting(1, fromAngle, toAngle).spring(Spring::toEnd(1));
    Transition& there = legs.go(off, on).held().orClicked().letGo().sound(soundToggle);
    Transition& back = legs.go(on, off).held().orClicked().letGo().sound(soundToggle);
    // Without thresholds a touch alone takes it over, and `letGo` keeps that touch from taking it
    // back.
    if (goesAtTouch) return;
    there.beyond(0.5f);
    back.below(0.5f);
}

void SlidingSwitch::afterOnAllDetach() {
    if (isOnWhenStripped) {
        beginOn(on, 1);
    } else {
        beginOn(off);
    }
}
