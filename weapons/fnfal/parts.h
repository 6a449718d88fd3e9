// What no other rifle has like the FAL: it breaks open on a hinge, a hand on its bolt carrier has the
// charging handle, and the plug of its gas system flies off when a shot finds it turned free.
#pragma once

#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/action/slot_carrier.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/mechanisms/takedown/turned_part.h"

// Folds along the receiver.
class fnfalHandLever : public LockLever {
protected:
    void afterOnAllDetach() override { beginOn(locked); }
};

class fnfalLower;

// Turned, it lets the rifle break open; that has the finger then.
class fnfalLowerLock : public LockLever {
public:
    FIELD(fnfalLower*, lower);

protected:
    void describe(Legs& legs) override;
};

// It stays on its hinge, and swings open by itself.
class fnfalLower : public HingedReceiver {
public:
    FIELD(fnfalLowerLock*, takedownLever);

protected:
    void describe(Legs& legs) override;
};

class fnfalSlide : public SlotCarrier {
public:
    FIELD(ChargingHandle*, chargingHandle);

    // Then it can only be drawn by its handle.
    RULE(Question, isCovered, never);

protected:
    void afterOnUpdate() override;
};

class fnfalGasPort : public TurnedPart {};

class fnfalPiston : public GasPiston {
public:
    FIELD(fnfalGasPort*, gasPlug);

    void Fire() override;
    // It pushes the carrier, which the bolt follows.
    const DetailController* movesBefore() const override { return slide; }
};
