#include "core/mechanisms/fire_control/pin_selector.h"

#include <algorithm>

COMPONENT(PinSelector);

void PinSelector::describe(Legs& legs) {
    constexpr float kSpeed = 360;
    constexpr float kDrawSpeed = 0.75f;
    struct Place {
        int number;
        const char* name;
        const Vec3* angle;
    };
    std::vector<Place> places = {{safe, "safe", &safeAngle}, {single, "single", &singleAngle}};
    if (autoAngle != kNoAngle) places.push_back({automatic, "automatic", &autoAngle});
    const auto fromWayOut = [this](const Place& place) { return std::abs(place.angle->y - fromAngle.y); };
    std::ranges::sort(places, {}, fromWayOut);
    nearest = places.front().angle;
    limits.setEnds(fromAngle, toAngle, 1);
    limits.stopAt(blockedAngle, later(isBoltInWay));

    for (const Place& place : places) {
        legs.leg(place.number)
            .named(place.name)
            .standing(AttachedBounds)
            .turning(limits.least, limits.most)
            .pose(*place.angle)
            .spring(Spring::turnTo(*place.angle, kSpeed));
    }
    legs.leg(comingOut)
        .named("comingOut")
        .along(AttachedBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(kDrawSpeed))
        .spring(Spring::toStart(kDrawSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    const bool leavesUpwards = fromAngle.y > toAngle.y;
    for (size_t i = 1; i < places.size(); ++i) {
        const Vec3& between = halfWay.emplace_back((*places[i - 1].angle + *places[i].angle) / 2.0f);
        const size_t upper = leavesUpwards ? i - 1 : i;
        const size_t lower = leavesUpwards ? i : i - 1;
        const auto go = [&](size_t from, size_t to) -> Transition& {
            const auto isFree = [this, from, to, count = places.size(), angle = places[to].angle] {
                return clicks.leads(from, to, count) && limits.allows(*angle, 1);
            };
            return legs.go(places[from].number, places[to].number)
                .held()
                .orClicked(isFree)
                .letGo()
                .sound(soundToggle)
                .then([this, from, to] { clicks.hasGone(from, to); });
        };
        go(lower, upper).turnedTo(between);
        go(upper, lower).turnedShortOf(between);
    }
    const int first = places.front().number;
    // The hand that has just put it in doesn't want it out again.
    Transition& out = legs.go(first, comingOut).held().when(!later(isCovered) && !legs.isPuttingOn());
    const Vec3& half = halfWay.emplace_back((*nearest + fromAngle) / 2.0f);
    leavesUpwards ? out.turnedTo(half) : out.turnedShortOf(half);
    legs.go(comingOut, first).notHeld().atStart().anyPush();
    legs.drawnOff(comingOut, soundOut, soundIn).anyPush().placed(1).letGo();
}

void PinSelector::onAllAttach() {
    beginOn(way().first());
    afterOnAllAttach();
}

void PinSelector::onTouch(Vec3 touch_position) {
    if (isTurned()) takeAgain(touch_position);
    DetailDetachable::onTouch(touch_position);
}

void PinSelector::afterOnUpdate() {
    limits.setEnds(isCovered() ? *nearest : fromAngle, toAngle, 1);
    limits.heedStops(1, object->localEuler());
    DetailDetachable::afterOnUpdate();
}
