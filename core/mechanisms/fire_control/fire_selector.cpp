#include "core/mechanisms/fire_control/fire_selector.h"

#include <algorithm>

COMPONENT(FireSelector);

void FireSelector::describe(Legs& legs) {
    std::vector<Rest> places;
    for (const Rest& rest : {Rest{safe, "safe", &safeAngle}, Rest{single, "single", &singleAngle},
                             Rest{automatic, "automatic", &autoAngle}, Rest{burst, "burst", &burstAngle}}) {
        if (*rest.angle != kNoAngle) places.push_back(rest);
    }
    std::ranges::stable_sort(places, {}, [this](const Rest& rest) { return (*rest.angle)[axis]; });
    restAt(legs, places);
}

void FireSelector::onTouch(Vec3 touch_position) {
    // One that is pushed over straight, and not led round, goes on by one place for each grab.
    if (hasPlacesBetween() && way().current().turns == Leg::byFinger) takeAgain(touch_position);
    Selector::onTouch(touch_position);
}

void FireSelector::check(const Complaint& report) {
    Selector::check(report);
    for (const std::string* place : {&atStart, &atStartStripped}) {
        if (!way().at(*place)) report("it has no place called '" + *place + "'");
    }
}

void FireSelector::begin(const std::string& place) {
    const int leg = way().at(place)->number;
    beginOn(leg, leg == way().first() ? 0.0f : 1.0f);
}

bool setsFire(const DetailController& part) {
    return dynamic_cast<const FireMode*>(&part) || part.way().canBeSafe();
}
