/*
 * Shows whether the cartridge's state is zatvor, by place, by angle or by both.
 */
#include "core/mechanisms/feeding/loaded_sign.h"

COMPONENT(LoadedSign);

void LoadedSign::follow() {
    const float shown = cartridge->state == BulletEmmiter::zatvor ? 1 : 0;
    if (moveBoundsObj) setInCurrentBoundsPercentPosition(shown);
    if (fromAngle != toAngle) object->setLocalEuler(glm::mix(fromAngle, toAngle, shown));
}
