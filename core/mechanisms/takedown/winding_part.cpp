#include "core/mechanisms/takedown/winding_part.h"

COMPONENT(WindingPart);
COMPONENT(TurnedPin);

Transition& WindingWay::describe(Legs& legs, int firstLeg) const {
    const auto homeSpeed = [this](int path) {
        const auto number = static_cast<size_t>(path);
        return number < homeSpeeds.size() ? homeSpeeds[number] : 1;
    };
    const auto leave = [&](int path, int next) -> Transition& {
        Transition& onwards = legs.go(firstLeg + path, next).atEnd();
        return homeSpeed(path) < 0 ? onwards.orFree() : onwards.held();
    };
    const int last = static_cast<int>(paths.size()) - 1;
    for (int path = 0; path <= last; ++path) {
        Leg& leg = legs.leg(firstLeg + path).along(paths[static_cast<size_t>(path)]);
        if (path == tiltingPath && &before != &after) {
            leg.tipping(before, after);
        } else {
            leg.pose(path < tiltingPath ? before : after);
        }
        leg.slidingHome(homeSpeed(path));
    }
    for (int path = 0; path < last; ++path) {
        leave(path, firstLeg + path + 1).orOnwards().orDrawnOut();
        legs.go(firstLeg + path + 1, firstLeg + path).atStart().orOnwards();
    }
    return leave(last, DetailDetachable::loose);
}

void WindingPart::describe(Legs& legs) {
    constexpr float kUnlockSpeed = 270;
    if (firstPath() != seated) {
        legs.leg(seated)
            .named("attached")
            .standing(AttachedBounds.front())
            .lever(axisOf(fromAngle - lockedAngle), lockedAngle, fromAngle)
            .whileHeld(Spring::turnTo(fromAngle, kUnlockSpeed))
            .spring(Spring::turnTo(lockedAngle, kUnlockSpeed));
        legs.go(seated, firstPath()).held().atEnd().anyPush().placed(0.02f).sound(soundUnlock);
    }
    const Vec3& last = drawnAngle == kNoAngle ? fromAngle : drawnAngle;
    const WindingWay way{AttachedBounds, homeSpeeds, fromAngle, last, tiltingPath};
    way.describe(legs, firstPath()).sound(soundOut);
    if (firstPath() == seated) {
        legs.also(seated).named("attached").clicking(soundLock, nullptr, soundUnlock);
    } else {
        legs.go(firstPath(), seated).atStart().letGo().sound(soundLock);
    }
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(loose, lastPath()).held().overZone().placed(0.95f).sound(soundIn);
}

void TurnedPin::describe(Legs& legs) {
    WindingPart::describe(legs);
    legs.also(firstPath()).whileHeld(Spring::toEnd(speed));
    legs.also(firstPath(), seated).notHeld();
    legs.also(loose, firstPath()).anyPush().placed(1).letGo();
}
