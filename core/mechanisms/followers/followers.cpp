#include "core/mechanisms/followers/followers.h"

#include <algorithm>

#include "core/parts/loose_parts.h"
#include "engine/scene/scene.h"

COMPONENT(PointsAt);
COMPONENT(PinnedLink);
COMPONENT(RidesAlong);
COMPONENT(PressedBack);
COMPONENT(PressedAlong);
COMPONENT(MovesWith);

void RidesAlong::follow() {
    object->setPosition(target->position());
    keepInBounds();
}

namespace {

// Whether one of the two lies off the weapon without the other.
bool areApart(const Object& one, const Object& other) {
    // Whatever carries it may be off; but not what carries both.
    const auto isAway = [&](const Object* carrier) {
        for (; carrier; carrier = carrier->parent()) {
            if (one.isPartOf(*carrier) && other.isPartOf(*carrier)) return false;
            const auto* part = carrier->get<DetailController>();
            if (part && part->isOff()) return true;
        }
        return false;
    };
    return isAway(one.parent()) || isAway(other.parent());
}

}  // namespace

void PressedBack::follow() {
    setInCurrentBoundsPercentPosition(1);
    if (!areApart(*object, *pusher)) pushedToStart(pusher);
    if (fromAngle != toAngle)
        object->setLocalEuler(glm::mix(fromAngle, toAngle, getInCurrentBoundsPercentPosition()));
}

void PressedAlong::follow() {
    const int state = part->standing();
    const bool isPressed = part->touchedDown && (onlyAtHome ? state == part->home() : !part->isOffIn(state));
    pressed = moveTowards(pressed, isPressed ? 1.0f : 0.0f, speed * kFrameTime);
    if (moveBoundsObj) setInCurrentBoundsPercentPosition(pressed);
    if (fromAngle != toAngle) setFromToAnglePercentRotation(pressed);
}

void MovesWith::follow() {
    float gone = 0;
    for (const DetailController* each : leader) {
        const bool isAlone = isLoose(*each) || areApart(*object, *each->object);
        gone = std::max(gone, curve.at(isAlone ? 0 : each->travelled()));
    }
    if (moveBoundsObj) setInCurrentBoundsPercentPosition(gone);
    if (fromAngle != toAngle) object->setLocalEuler(glm::mix(fromAngle, toAngle, gone));
}
