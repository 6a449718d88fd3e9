// The actuator of the M1928, on which bolt and lock ride. It is lifted out at the rear of its travel, when
// nothing else is left in the receiver.
#pragma once

#include "core/mechanisms/action/open_bolt.h"

class m1928Acturator : public OpenBolt {
public:
    enum Phase { takingOut = inNotch + 1 };

    FIELD(Object*, TakeOutBounds);  // from the rear of its travel out of the receiver
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    // What must hold for it to leave the weapon, or to go back in.
    RULE(Condition, canLeave);

protected:
    void describe(Legs& legs) override;
};
