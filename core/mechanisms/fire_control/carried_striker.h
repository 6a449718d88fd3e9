// A firing pin that rides in a bolt carrier, and comes out of that when it is off the weapon.
#pragma once

#include "core/mechanisms/fire_control/hammer.h"

// The hammer drives it forward. It is drawn out of the loose carrier.
class CarriedStriker : public DetailDetachable {
public:
    enum Phase { inside, comingOut };

    FIELD(NotchedHammer*, hammer);
    FIELD(Object*, AttachedBounds);     // from its rest to where it meets the cartridge
    FIELD(Object*, PreAttachedBounds);  // from its rest out of the carrier
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

protected:
    void describe(Legs& legs) override;
};
