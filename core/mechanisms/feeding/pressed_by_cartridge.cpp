/*
 * Moves a part between two stands, as the cartridge's state is zatvor or not.
 */
#include "core/mechanisms/feeding/pressed_by_cartridge.h"

COMPONENT(PressedByCartridge);

void PressedByCartridge::follow() {
    const float pressed = cartridge->state == BulletEmmiter::zatvor ? 1 : 0;
    if (moveBoundsObj) setInCurrentBoundsPercentPosition(pressed);
    if (fromAngle != toAngle) object->setLocalEuler(glm::mix(fromAngle, toAngle, pressed));
}
