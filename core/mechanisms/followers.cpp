#include "core/mechanisms/followers.h"

COMPONENT(PointsAt);
COMPONENT(RidesAlong);
COMPONENT(MovesWith);

void RidesAlong::follow() {
    object->setPosition(target->position());
    keepInBounds();
}

void MovesWith::follow() {
    const float gone = curve.at(leader->travelled());
    if (moveBoundsObj) setInCurrentBoundsPercentPosition(gone);
    if (fromAngle != toAngle) object->setLocalEuler(glm::mix(fromAngle, toAngle, gone));
}
