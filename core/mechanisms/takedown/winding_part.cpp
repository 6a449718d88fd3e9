#include "core/mechanisms/takedown/winding_part.h"

COMPONENT(WindingPart);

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
    tiltFrom = fromAngle + 360.0f * glm::round((drawnAngle - fromAngle) / 360.0f);
    for (size_t i = 0; i < AttachedBounds.size(); ++i) {
        const int path = firstPath() + static_cast<int>(i);
        Leg& leg = legs.leg(path).along(AttachedBounds[i]);
        const int tilt = static_cast<int>(i) - tiltingPath;
        if (drawnAngle == kNone || tilt < 0) {
            leg.pose(fromAngle);
        } else if (tilt == 0) {
            leg.tilting(axisOf(drawnAngle - tiltFrom), tiltFrom, drawnAngle);
        } else {
            leg.pose(drawnAngle);
        }
        if (path == seated) leg.named("attached");
        const float speed = i < homeSpeeds.size() ? homeSpeeds[i] : 1;
        if (speed > 0) leg.spring(Spring::toStart(speed));
        if (speed < 0) leg.spring(Spring::toEnd(-speed));
        const bool isLast = path == lastPath();
        Transition& onwards = legs.go(path, isLast ? loose : path + 1).atEnd();
        if (speed < 0) {
            onwards.orFree();
        } else {
            onwards.held();
        }
        if (isLast) {
            onwards.sound(soundOut);
        } else {
            onwards.orOnwards();
            legs.go(path + 1, path).atStart().orOnwards();
        }
    }
    if (firstPath() != seated) legs.go(firstPath(), seated).atStart().letGo().sound(soundLock);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(loose, lastPath()).held().overZone().placed(0.95f).sound(soundIn);
}
