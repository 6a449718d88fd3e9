/*
 * Turns selectors between rests about the y axis and moves switches along a path. Rests must come
 * in rising order, because going on means turning up past the half-way angle and going back means
 * falling short of it; the fire selector sorts its own for that. Each pass sets the limits anew
 * from the stops before the base update, and places the pin after it.
 */
#include "core/mechanisms/selector.h"

#include <algorithm>

COMPONENT(LockLever);
COMPONENT(SlidingSwitch);
COMPONENT(FireSelector);

void Selector::restAt(Legs& legs, const std::vector<Rest>& rests) {
    least = fromAngle;
    most = toAngle;
    for (const Rest& rest : rests) {
        restAngles.push_back(rest.angle);
        legs.leg(rest.state)
            .named(rest.name)
            .turning(least, most)
            .pose(*rest.angle)
            .spring(Spring::turnTo(*rest.angle, 180));
    }
    for (size_t i = 1; i < rests.size(); ++i) {
        const Vec3& between = halfWay.emplace_back((*rests[i - 1].angle + *rests[i].angle) / 2.0f);
        legs.go(rests[i - 1].state, rests[i].state).held().turnedTo(between).letGo().sound(soundToggle);
        legs.go(rests[i].state, rests[i - 1].state).held().turnedShortOf(between).letGo().sound(soundToggle);
    }
}

void Selector::afterOnUpdate() {
    // Stops only narrow the range, so it starts from the full one each time. `fromAngle` must have
    // the smaller y, as nothing swaps the two here.
    least = fromAngle;
    most = toAngle;
    const float now = object->localEuler().y;
    for (const Stop& stop : stops) {
        if (!stop.when()) continue;
        // Ends of 0 and 90 with a stop at 45 leave 0 to 45 for a lever at 20, and 45 to 90 for one
        // at 60.
        if (now <= stop.angle->y) most.y = std::min(most.y, stop.angle->y);
        if (now >= stop.angle->y) least.y = std::max(least.y, stop.angle->y);
    }
    DetailFixed::afterOnUpdate();
    if (PinObj) movePin();
}

void Selector::movePin() {
    const float now = object->localEuler().y;
    float out = 1;
    for (size_t i = 0; i < restAngles.size(); ++i) {
        // The last rest borrows the half-way angle before it, so there must be two rests at least,
        // at different angles.
        const float gap = halfWay[std::min(i, halfWay.size() - 1)].y - restAngles[i]->y;
        out = std::min(out, std::abs((now - restAngles[i]->y) / gap));
    }
    PinObj->setInCurrentBoundsPercentPosition(out);
}

void SlidingSwitch::describe(Legs& legs) {
    legs.leg(off).named("off").along(moveBoundsObj).tilting(1, fromAngle, toAngle).spring(Spring::toStart(1));
    legs.leg(on).named("on").along(moveBoundsObj).tilting(1, fromAngle, toAngle).spring(Spring::toEnd(1));
    legs.go(off, on).held().beyond(0.5f).letGo().sound(soundToggle);
    legs.go(on, off).held().below(0.5f).letGo().sound(soundToggle);
}

void FireSelector::describe(Legs& legs) {
    std::vector<Rest> rests;
    for (const Rest& rest : {Rest{safe, "safe", &safeAngle}, Rest{single, "single", &singleAngle},
                             Rest{automatic, "automatic", &autoAngle}, Rest{burst, "burst", &burstAngle}}) {
        // A mode without an angle gets no leg, so neighbouring rests connect straight past it.
        if (*rest.angle != kNowhere) rests.push_back(rest);
    }
    std::sort(rests.begin(), rests.end(),
              [](const Rest& a, const Rest& b) { return a.angle->y < b.angle->y; });
    restAt(legs, rests);
}

void FireSelector::check(const Complaint& report) {
    Selector::check(report);
    for (const std::string* place : {&atStart, &atStartStripped}) {
        // Catches a start that names a misspelt mode, or one left out for want of an angle.
        if (!way().at(*place)) report("it has no place called '" + *place + "'");
    }
}
