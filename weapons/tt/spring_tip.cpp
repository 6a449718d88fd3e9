#include "weapons/tt/spring_tip.h"

#include <algorithm>

COMPONENT(ttSpringTip);

Vec3 ttSpringTip::leftBehindOn(int leg, float fraction) const {
    if (!in(bushing)()) return Vec3(0);
    const Vec3 way = alongPath(moveBoundsObj);
    const Vec3 guide = recoil->way().spot(*recoil->way().at(leg), fraction).position;
    const float free = glm::distance(moveBoundsObj->position(), recoil->object->position());
    const float pressedBy = (free - glm::distance(pusher->position(), guide)) / glm::length(way);
    return way * (std::max(pressedBy, 0.0f) - getInCurrentBoundsPercentPosition());
}

void ttSpringTip::afterOnUpdate() {
    PushRod::afterOnUpdate();
    if (in(bushing)() && in(recoil)()) {
        object->setPosition(pusher->position());
        keepInBounds();
    } else if (touchedDown && travelled() > slipsAt) {
        onTouchUp();
    }
}
