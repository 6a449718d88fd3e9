// What no other rifle has like the L85A2: the rear pin that frees the recoil spring, the housing that a shot
// swings open, and the gas parts under the handguard's cover.
#pragma once

#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/mechanisms/takedown/latched_part.h"

// With the housing open it can be drawn further out, and lifts the recoil spring out of its seat on the way.
class l85a2Pin : public TakeDownPin {
public:
    enum State { drawn = open + 1 };

    FIELD(Object*, OutPosition);
    FIELD(LatchedPart*, recoilSpring);
    FIELD(HingedReceiver*, lower);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
    void afterOnAllDetach() override { beginOn(drawn); }
};

// It is taken off its hinge once it hangs open. With its pins out a shot throws it open.
class l85a2Lower : public HingedReceiver {
public:
    FIELD(Slide*, boltCarrier);

protected:
    void describe(Legs& legs) override;
};

// Hinged over the gas parts.
class l85a2GasTubeCover : public LockLever {};

// The gas comes through it. A little out it lets that escape; far out it is blown away.
class l85a2GasPort : public DetailDetachable {
public:
    FIELD(Object*, AttachedBounds);  // from its seat to where it comes off
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    bool isSeated() const { return AttachedPhase == 0 && standsAt(AttachedBounds); }
    void onShot();

protected:
    void describe(Legs& legs) override;
};

class l85a2GasPiston : public GasPiston {
public:
    FIELD(l85a2GasPort*, gasPort);

    void Fire() override;

protected:
    void describe(Legs& legs) override;
};
