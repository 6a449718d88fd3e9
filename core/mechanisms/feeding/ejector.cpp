/*
 * Holds the pin pressed in while the cartridge's `state` is `zatvor`.
 */
#include "core/mechanisms/feeding/ejector.h"

COMPONENT(EjectorPin);

void EjectorPin::follow() {
    setInCurrentBoundsPercentPosition(cartridge->state == BulletEmmiter::zatvor ? 1 : 0);
}
