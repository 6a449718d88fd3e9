/*
 * Places parts by where others stand: at a target's position within bounds, behind a pusher, or
 * along a curve of a leader's travel.
 */
#include "core/mechanisms/followers.h"

COMPONENT(PointsAt);
COMPONENT(RidesAlong);
COMPONENT(PressedBack);
COMPONENT(MovesWith);

void RidesAlong::follow() {
    object->setPosition(target->position());
    keepInBounds();
}

void PressedBack::follow() {
    const auto* presser = pusher->parent()->get<DetailController>();
    const bool isAway = presser && presser->isOff(presser->standing());
    // Starting from the end each time lets it come back when the pusher retreats.
    setInCurrentBoundsPercentPosition(1);
    if (!isAway) pushedToStart(pusher);
}

void MovesWith::follow() {
    const float gone = curve.at(leader->travelled());
    if (moveBoundsObj) setInCurrentBoundsPercentPosition(gone);
    if (fromAngle != toAngle) object->setLocalEuler(glm::mix(fromAngle, toAngle, gone));
}
