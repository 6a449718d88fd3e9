// The bolt of the MAC-11. It comes out of the rear of the upper receiver once that is off, and its handle
// out.
#pragma once

#include "core/mechanisms/action/bolt_handle.h"
#include "core/mechanisms/action/open_bolt.h"

class mac11Bolt : public OpenBolt {
public:
    enum Phase { takingOut = inNotch + 1 };

    FIELD(Object*, SafePoint);      // it can't be drawn further back on safe
    FIELD(Object*, TakeOutBounds);  // on from the rear of its travel
    PART(BoltHandle*, handle, "chargingHandle");
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    RULE(Condition, isSafe, toBeSaid);
    // What must hold for it to leave the weapon, or to go back in.
    RULE(Condition, canLeave);

protected:
    void describe(Legs& legs) override;
    void afterOnStart() override { safeTravel = travelOf(SafePoint); }

private:
    float safeTravel = 0;
};
