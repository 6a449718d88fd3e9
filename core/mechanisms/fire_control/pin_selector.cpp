/*
 * Turns the selector between the places that have an angle, and lets it be drawn out once it is
 * turned beyond the place next to `fromAngle`. The legs, sorted from that side on, are laid out in
 * `describe`. Each update then sets the limits of the turn anew, from whether the pin is covered
 * and whether the bolt is in the way, before the base class moves it.
 */
#include "core/mechanisms/fire_control/pin_selector.h"

#include <algorithm>

COMPONENT(PinSelector);

void PinSelector::describe(Legs& legs) {
    constexpr float kSpeed = 360;
    constexpr float kDrawSpeed = 0.75f;
    std::vector<Rests::Rest> places = {{safe, "safe", &safeAngle}, {single, "single", &singleAngle}};
    if (autoAngle != kNoAngle) places.push_back({automatic, "automatic", &autoAngle});
    const auto fromWayOut = [this](const Rests::Rest& place) {
        return std::abs(place.angle->y - fromAngle.y);
    };
    // What follows relies on this order: the front place is the one from which the pin comes out,
    // and the one a covered pin can't pass.
    std::ranges::sort(places, {}, fromWayOut);
    limits.setEnds(fromAngle, toAngle, 1);
    limits.stopAt(blockedAngle, later(isBoltInWay));

    for (const Rests::Rest& place : places) {
        legs.leg(place.state)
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

    rests.set(places, 1);
    rests.connect(legs, limits, soundToggle, soundToggle);
    const int first = places.front().state;
    // The hand that has just put it in doesn't want it out again.
    Transition& out = legs.go(first, comingOut).held().when(!later(isCovered) && !legs.isPuttingOn());
    // Half-way between the first place and the way out the pin changes from one to the other. With
    // the place at 60 and `fromAngle` at 90 that is 75; as the way out is then the greater angle,
    // it is reached by turning up to 75, otherwise by turning below it.
    halfOut = (*places.front().angle + fromAngle) / 2.0f;
    fromAngle.y > toAngle.y ? out.turnedTo(halfOut) : out.turnedShortOf(halfOut);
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
    // A covered pin ends at its first place and so never gets to `halfOut`. The ends come before
    // the stops, which can only narrow them.
    limits.setEnds(isCovered() ? *rests.all().front().angle : fromAngle, toAngle, 1);
    limits.heedStops(1, object->localEuler(), *way().current().held);
    DetailDetachable::afterOnUpdate();
}
