#include "core/mechanisms/followers/followers.h"

#include <algorithm>

#include "core/parts/legs.h"

COMPONENT(PointsAt);
COMPONENT(RidesAlong);
COMPONENT(PressedBack);
COMPONENT(MovesWith);

void RidesAlong::follow() {
    object->setPosition(target->position());
    keepInBounds();
}

void PressedBack::follow() {
    // Whatever presses it, or carries it, may be off the weapon; but not what carries both.
    const auto carries = [](const Object* carrier, const Object* one) {
        while (one && one != carrier)
            one = one->parent();
        return one != nullptr;
    };
    const auto isAway = [&](const Object* carrier) {
        for (; carrier; carrier = carrier->parent()) {
            if (carries(carrier, object) && carries(carrier, pusher)) return false;
            const auto* part = carrier->get<DetailController>();
            if (part && part->isOff(part->standing())) return true;
        }
        return false;
    };
    setInCurrentBoundsPercentPosition(1);
    if (!isAway(pusher->parent()) && !isAway(object->parent())) pushedToStart(pusher);
    if (fromAngle != toAngle)
        object->setLocalEuler(glm::mix(fromAngle, toAngle, getInCurrentBoundsPercentPosition()));
}

void MovesWith::follow() {
    const auto isLoose = [](const DetailController& part) {
        return !part.way().isEmpty() && part.way().current().isLoose;
    };
    float gone = 0;
    for (const DetailController* each : leader)
        gone = std::max(gone, curve.at(isLoose(*each) ? 0 : each->travelled()));
    if (moveBoundsObj) setInCurrentBoundsPercentPosition(gone);
    if (fromAngle != toAngle) object->setLocalEuler(glm::mix(fromAngle, toAngle, gone));
}
