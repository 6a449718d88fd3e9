#include "core/mechanisms/furniture/folding_stock.h"

#include <algorithm>
#include <cmath>

#include "core/parts/hand.h"
#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(FoldingStock);
COMPONENT(SideFoldingStock);

void FoldingStock::describe(Legs& legs) {
    constexpr float kSpeed = 360;
    const bool isUnder = foldsUnder();
    const auto swings = [&](State number, const char* name, const Vec3& rest) {
        Leg& leg = legs.leg(number).named(name).spring(Spring::turnTo(rest, kSpeed));
        if (isUnder) {
            leg.turning(toAngle, fromAngle).clicking(soundOpen, soundClose);
        } else {
            leg.turning(fromAngle, toAngle).clicking(soundClose, soundOpen);
        }
    };
    swings(unfolded, "unfolded", toAngle);
    swings(folded, "folded", fromAngle);
    const auto go = [&](State from, State to, bool isUpwards) {
        Transition& way = legs.go(from, to);
        (isUpwards ? way.beyond(0.5f) : way.below(0.5f)).anyPush();
    };
    go(unfolded, folded, isUnder);
    go(folded, unfolded, !isUnder);
}

void SideFoldingStock::onAllDetach() {
    if (isOnAtStart) {
        beginOn(isFoldedWhenStripped ? folded : unfolded);
    } else {
        DetailDetachable::onAllDetach();
    }
}

void SideFoldingStock::onAllAttach() {
    if (isOnAtStart) {
        beginOn(unfolded);
    } else {
        DetailDetachable::onAllDetach();
    }
}

void SideFoldingStock::describe(Legs& legs) {
    constexpr int kUpright = 2;
    if (blockByTableAngle != kNoAngle) stopAt(blockByTableAngle, !game->isTurnedOver);
    legs.leg(unfolded).named("unfolded").pose(fromAngle);
    legs.leg(swinging)
        .named("swinging")
        .lever(kUpright, fromAngle, toAngle)
        .spring(Spring::turnTo(toAngle, 360).when([this] { return foldsByItself() && !isBlocked(); }))
        .spring(Spring::turnTo(fromAngle, 360));
    legs.leg(folded).named("folded").pose(toAngle);

    legs.go(unfolded, swinging).held().push(-X).sound(soundRotate01);
    legs.go(swinging, unfolded).below(0.01f).orFree().placed(0).letGo().sound(soundRotate10);
    legs.go(swinging, folded).beyond(0.93f).orFree().placed(1).letGo().sound(soundRotate23);
    legs.go(folded, swinging).held().push(X).placed(0.92f).sound(soundRotate32);
    if (!AttachedBounds) return;
    for (const Phase each : {unfolded, swinging, folded})
        legs.also(each).standing(AttachedBounds);

    legs.leg(comingOff).named("comingOff").along(AttachedBounds).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);
    legs.go(unfolded, comingOff).held().push(X);
    legs.go(comingOff, unfolded).atStart().orFree();
    legs.drawnOff(comingOff, soundOut, soundIn)
        .when({[this] { return !other || other->isOff(); }, "the other stock must be off"});
}

bool SideFoldingStock::foldsByItself() const {
    const float earlier = (1 - foldsFrom) * kHandHasTurned;
    return travelled() > foldsFrom + (way().hasComeFrom(folded) ? earlier : -earlier);
}

float SideFoldingStock::turnOf(const Vec3& angle) const {
    return std::abs(angle.z - fromAngle.z);
}

std::string SideFoldingStock::heldUp() const {
    std::string all;
    for (const Stop& stop : stops) {
        if (stop.when()) all += "; " + (!stop.when).told();
    }
    return all;
}

int SideFoldingStock::stopsOnWayTo(int leg) const {
    int count = 0;
    for (const Stop& stop : stops) {
        // A stock that folds to the other side never comes there.
        const bool isOnWay = turnOf(*stop.angle) < turnOf(toAngle);
        count += isOnWay && leg == folded && AttachedPhase != folded ? (!stop.when).missing(this) : 0;
    }
    return count;
}

bool SideFoldingStock::isBlocked() const {
    const float now = turnOf(object->localEuler());
    return std::ranges::any_of(stops,
                               [&](const Stop& stop) { return now <= turnOf(*stop.angle) && stop.when(); });
}

void SideFoldingStock::afterOnUpdate() {
    const float before = turnOf(object->localEuler());
    DetailDetachable::afterOnUpdate();
    if (isOff()) return;
    for (const Stop& stop : stops) {
        const float at = turnOf(*stop.angle);
        if (before <= at && turnOf(object->localEuler()) > at && stop.when())
            object->setLocalEuler(*stop.angle);
    }
    game->rootDetail->makeRoomFor(*this);
}
