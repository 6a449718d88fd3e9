// A bolt carrier whose handle can be drawn out only behind its usual travel, and that leaves the receiver
// from there.
#pragma once

#include "core/mechanisms/action/bolt_handle.h"

// Its travel reaches to the slot of its handle. The weapon says what stops it before:
//   slideObj->way().also(SlotCarrier::inside).rearStop(slideObj->rearStop, !off(stockRootObj));
class SlotCarrier : public Slide {
public:
    enum Phase { inside, comingOut };

    FIELD(Object*, PreDetachedBounds);  // from the slot off the weapon
    FIELD(float, rearStop, kShare);     // where a closed receiver stops it, as a share of its travel
    FIELD(DetailDetachable*, recoilSpring, nullptr);  // lies behind it, and is thrown out with it
    // Without one nothing keeps it in. While that is off, a carrier let go near the slot comes to it.
    FIELD(BoltHandle*, handle, nullptr);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    // What must hold for it to leave the weapon, or to go back in.
    RULE(Condition, canLeave);

protected:
    void describe(Legs& legs) override;
    void endRecoil() override;

private:
    void throwOff(DetailDetachable& part);
};
