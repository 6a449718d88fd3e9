#include "weapons/tt/spring_tip.h"

COMPONENT(ttSpringTip);

void ttSpringTip::afterOnUpdate() {
    PushRod::afterOnUpdate();
    if (in(bushing)() && in(recoil)()) {
        object->setPosition(pusher->position());
        keepInBounds();
    } else if (touchedDown && travelled() > slipsAt) {
        onTouchUp();
    }
}
