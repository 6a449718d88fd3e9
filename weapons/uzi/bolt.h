// The bolt of the Uzi, which closes around the barrel, and the lever that draws it back.
#pragma once

#include "core/mechanisms/action/open_bolt.h"
#include "weapons/common/screwed_barrel.h"

// Slides in the top cover. It takes the bolt along backwards, and runs home alone.
class uziChargeLever : public DetailFixed {
public:
    uziChargeLever() { needs({"moveBoundsObj"}); }

    FIELD(float, speed, kAbove0);
    FIELD(const Clip*, soundBack);
    FIELD(const Clip*, soundForward);

protected:
    void describe(Legs& legs) override;
};

// Closed, it can be lifted off the barrel.
class uziSlide : public OpenBolt {
public:
    enum Phase { lifting = inNotch + 1 };

    FIELD(Object*, LiftBounds);   // from closed out of the receiver
    FIELD(Object*, leverPusher);  // of the charging lever: draws it back
    PART(uziChargeLever*, lever, "chargingHandle");
    FIELD(ScrewedBarrel*, barrel);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    // What must hold for it to leave the weapon, or to go back in.
    RULE(Condition, canLeave);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
    bool isLed() const override;
    void misfire() override { barrel->PushBySlide(); }

private:
    float leverAt = 0;  // it can't close further than that
};
