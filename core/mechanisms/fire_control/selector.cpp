/*
 * Moves levers and switches between their places, by turning, sliding or a touch. `restAt` makes
 * the legs and the transitions between neighbouring places, or leaves that to `tapThrough` if a
 * touch is enough. At each update the limits are set to the full range and narrowed by the stops
 * that apply, and a pin, if there is one, follows the lever. `clicks` is told of each change and
 * decides which way a click leads next.
 */
#include "core/mechanisms/fire_control/selector.h"

#include <algorithm>

COMPONENT(LockLever);
COMPONENT(SlidingSwitch);
COMPONENT(FireSelector);

// The ends may come in either order: 90 and 0 give a `least` of 0 and a `most` of 90.
void TurnLimits::setEnds(const Vec3& end, const Vec3& otherEnd, int axis) {
    least = end;
    most = otherEnd;
    if (least[axis] > most[axis]) std::swap(least, most);
}

// It only narrows the range, so `setEnds` has to come first each time, or a stop that has gone
// would still be felt. A stop bounds the side on which the lever is not: with a range of 0 to 90,
// a stop at 30 and the lever at 50, `least` becomes 30. A lever exactly at the stop can't move
// either way.
void TurnLimits::heedStops(int axis, const Vec3& now) {
    for (const Stop& stop : stops) {
        if (!stop.when()) continue;
        const float at = (*stop.angle)[axis];
        if (now[axis] <= at) most[axis] = std::min(most[axis], at);
        if (now[axis] >= at) least[axis] = std::max(least[axis], at);
    }
}

bool TurnLimits::allows(const Vec3& angle, int axis) const {
    return least[axis] <= angle[axis] && angle[axis] <= most[axis];
}

std::string TurnLimits::told() const {
    std::string all;
    for (const Stop& stop : stops) {
        // What is told is the opposite of the stop's condition, that is, what has to become true.
        // Each part begins with its separator, and without an active stop the text is empty.
        if (stop.when()) all += "; " + (!stop.when).told();
    }
    return all;
}

// From the first place a click always leads up and from the last one always down; between them
// `goesBack` decides. Of three places, the middle one leads to 2 while that is false and to 0
// while it is true. With two places it never matters.
bool ClickOrder::leads(size_t from, size_t to, size_t count) const {
    const bool isLast = from < to ? from == 0 : from + 1 == count;
    return isLast || (from > to) == goesBack;
}

void Selector::tapThrough(Legs& legs, const std::vector<Rest>& rests) {
    constexpr float kSnap = 720;
    for (const Rest& rest : rests) {
        Leg& leg = legs.leg(rest.state).named(rest.name).pose(*rest.angle);
        if (moveBoundsObj) {
            // A path has only two ends: the first place takes its start, any other its end.
            leg.along(moveBoundsObj).spring(&rest == &rests.front() ? Spring::toStart(1) : Spring::toEnd(1));
        } else {
            leg.spring(Spring::turnTo(*rest.angle, kSnap));
        }
    }
    const size_t count = rests.size();
    // Only neighbours are joined. The test adds to `i` instead of subtracting from `count`, which
    // is unsigned and would wrap at zero.
    for (size_t i = 0; i + 1 < count; ++i) {
        const int lower = rests[i].state;
        const int upper = rests[i + 1].state;
        legs.go(lower, upper)
            .held()
            .when({[this, i, count] { return clicks.leads(i, i + 1, count); },
                   "it must be turned on to its next place"})
            .letGo()
            .sound(soundToggle)
            .then([this, i] { clicks.hasGone(i, i + 1); });
        legs.go(upper, lower)
            .held()
            .when({[this, i, count] { return clicks.leads(i + 1, i, count); },
                   "it must be turned back to its last place"})
            .letGo()
            .sound(soundBack ? soundBack : soundToggle)
            .then([this, i] { clicks.hasGone(i + 1, i); });
    }
}

void Selector::restAt(Legs& legs, const std::vector<Rest>& rests) {
    // The pointers are kept beyond this call, so they must point to fields of the selector and not
    // to passing values. Both lists are filled before the early return, since `check` and
    // `movePin` use them for a tapped selector too.
    for (const Rest& rest : rests)
        restAngles.push_back(rest.angle);
    // Entry `i - 1` lies between the places `i - 1` and `i`, so there is one entry fewer than
    // there are places.
    for (size_t i = 1; i < rests.size(); ++i)
        halfWay.push_back((*rests[i - 1].angle + *rests[i].angle) / 2.0f);
    if (goesAtTouch) return tapThrough(legs, rests);
    limits.setEnds(fromAngle, toAngle, axis);
    // A lever that goes half round is also pushed over straight, across its axis.
    constexpr float kHalfRound = 150;
    const bool isPushedOver = std::abs(toAngle[axis] - fromAngle[axis]) > kHalfRound;
    for (const Rest& rest : rests) {
        Leg& leg = legs.leg(rest.state).named(rest.name);
        if (axis == 1 && !isPushedOver) {
            leg.turning(limits.least, limits.most);
        } else {
            leg.lever(axis, limits.least, limits.most);
        }
        leg.pose(*rest.angle).spring(Spring::turnTo(*rest.angle, 180));
    }
    const Clip* back = soundBack ? soundBack : soundToggle;
    for (size_t i = 1; i < rests.size(); ++i) {
        const Vec3& between = halfWay[i - 1];
        // The places may be listed by falling angle, but the two conditions below compare angles.
        // For places at 40 and 0, `lower` is 1 and `upper` is 0: the lever changes as it is turned
        // up to 20 or below it. The sound still goes by the order of the list.
        const bool isUp = (*rests[i].angle)[axis] > (*rests[i - 1].angle)[axis];
        const size_t lower = isUp ? i - 1 : i;
        const size_t upper = isUp ? i : i - 1;
        const auto go = [&](size_t from, size_t to) -> Transition& {
            // A click has no turn that a stop could hold up, so it asks whether the place it leads
            // to is within the limits. Everything is captured by value, because this runs long
            // after the loop.
            const auto isFree = [this, from, to, count = rests.size(), angle = rests[to].angle] {
                return clicks.leads(from, to, count) && limits.allows(*angle, axis);
            };
            return legs.go(rests[from].state, rests[to].state)
                .held()
                .orClicked(isFree)
                .letGo()
                .sound(to > from ? soundToggle : back)
                .then([this, from, to] { clicks.hasGone(from, to); });
        };
        go(lower, upper).turnedTo(between);
        go(upper, lower).turnedShortOf(between);
    }
}

void Selector::check(const Complaint& report) {
    DetailFixed::check(report);
    if (goesAtTouch && moveBoundsObj && restAngles.size() > 2)
        report("it can slide between two places only, and has " + std::to_string(restAngles.size()));
}

void Selector::afterOnUpdate() {
    // The limits have to be right before the base class moves the lever.
    limits.setEnds(fromAngle, toAngle, axis);
    limits.heedStops(axis, object->localEuler());
    DetailFixed::afterOnUpdate();
    if (PinObj) movePin();
}

// The pin is in at each place and fully out half-way between two. With places at 0 and 90 and the
// lever at 30, the first gives 30 / 45, about 0.67, and the second 60 / 45, about 1.33; the nearer
// one counts. The last place has no gap after it and uses the one before.
void Selector::movePin() {
    const float now = object->localEuler()[axis];
    float out = 1;
    for (size_t i = 0; i < restAngles.size(); ++i) {
        const float rest = (*restAngles[i])[axis];
        const float gap = halfWay[std::min(i, halfWay.size() - 1)][axis] - rest;
        out = std::min(out, std::abs((now - rest) / gap));
    }
    PinObj->setInCurrentBoundsPercentPosition(out);
}

void SlidingSwitch::describe(Legs& legs) {
    legs.leg(off).named("off").along(moveBoundsObj).tilting(1, fromAngle, toAngle).spring(Spring::toStart(1));
    legs.leg(on).named("on").along(moveBoundsObj).tilting(1, fromAngle, toAngle).spring(Spring::toEnd(1));
    Transition& there = legs.go(off, on).held().orClicked().letGo().sound(soundToggle);
    Transition& back = legs.go(on, off).held().orClicked().letGo().sound(soundToggle);
    // A switch that goes at a touch needs no dragging past the middle, so it gets no such
    // condition.
    if (goesAtTouch) return;
    there.beyond(0.5f);
    back.below(0.5f);
}

void SlidingSwitch::afterOnAllDetach() {
    // The share of the path is given along with the place, so that the switch begins at the far
    // end and doesn't slide there.
    if (isOnWhenStripped) {
        beginOn(on, 1);
    } else {
        beginOn(off);
    }
}

void FireSelector::describe(Legs& legs) {
    std::vector<Rest> rests;
    for (const Rest& rest : {Rest{safe, "safe", &safeAngle}, Rest{single, "single", &singleAngle},
                             Rest{automatic, "automatic", &autoAngle}, Rest{burst, "burst", &burstAngle}}) {
        if (*rest.angle != kNoAngle) rests.push_back(rest);
    }
    // `restAt` joins neighbours in the list, so these must be neighbours in the turn as well.
    // Places without an angle have been left out by now.
    std::ranges::stable_sort(rests, {}, [this](const Rest& rest) { return (*rest.angle)[axis]; });
    restAt(legs, rests);
}

void FireSelector::onTouch(Vec3 touch_position) {
    if (!goesAtTouch && hasPlacesBetween()) takeAgain(touch_position);
    Selector::onTouch(touch_position);
}

void FireSelector::check(const Complaint& report) {
    Selector::check(report);
    for (const std::string* place : {&atStart, &atStartStripped}) {
        if (!way().at(*place)) report("it has no place called '" + *place + "'");
    }
}

// `place` must name one of the legs, as the result is used unchecked; `check` reports a start
// place that doesn't.
void FireSelector::begin(const std::string& place) {
    const int leg = way().at(place)->number;
    beginOn(leg, leg == way().first() ? 0.0f : 1.0f);
}
