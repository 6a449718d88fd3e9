// The bolt of the Uzi, the lever that draws it back, and the barrel around which it closes.
#pragma once

#include "core/mechanisms/open_bolt.h"

// Slides in the top cover. It takes the bolt along backwards, and runs home alone.
class uziChargeLever : public DetailFixed {
public:
    uziChargeLever() { needs({"moveBoundsObj"}); }

    FIELD(float, speed);
    FIELD(const Clip*, soundBack);
    FIELD(const Clip*, soundForward);

protected:
    void describe(Legs& legs) override;
};

class uziBarrel : public DetailDetachable {
public:
    enum Phase { seated, unseated };

    FIELD(Object*, AttachedBounds);  // from its seat out of the receiver
    FIELD(Object*, DetachedBounds);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    // A closing bolt shoves it a little way out of its seat.
    void PushBySlide() { way().take(unseated); }

protected:
    void describe(Legs& legs) override;
};

// Closed, it can be lifted off the barrel.
class uziSlide : public OpenBolt {
public:
    enum Phase { lifting = onSear + 1 };

    FIELD(Object*, LiftBounds);  // from closed out of the receiver
    FIELD(Object*, DetachedBounds);
    FIELD(Object*, leverPusher);  // of the charging lever: draws it back
    FIELD(uziChargeLever*, lever);
    FIELD(uziBarrel*, barrel);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    Condition canLeave;  // the weapon is open, the chamber empty

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
    bool isLed() const override;
    void misfire() override;

private:
    float leverAt = 0;  // it can't close further than that
};
