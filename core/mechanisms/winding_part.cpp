#include "core/mechanisms/winding_part.h"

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
        if (drawnAngle == kNone || i == 0) {
            leg.pose(fromAngle);
        } else if (i == 1) {
            leg.tilting(axisOf(drawnAngle - tiltFrom), tiltFrom, drawnAngle);
        } else {
            leg.pose(drawnAngle);
        }
        if (path == seated) leg.named("attached");
        const float speed = i < homeSpeeds.size() ? homeSpeeds[i] : 1;
        if (speed > 0) leg.spring(Spring::toStart(speed));
        if (path == lastPath()) break;
        legs.go(path, path + 1).held().atEnd().orOnwards();
        legs.go(path + 1, path).atStart().orOnwards();
    }
    if (firstPath() != seated) legs.go(firstPath(), seated).atStart().letGo().sound(soundLock);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(lastPath(), loose).held().atEnd().sound(soundOut);
    legs.go(loose, lastPath()).held().overZone().placed(0.95f).sound(soundIn);
}
