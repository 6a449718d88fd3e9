// A charging handle that slides beside the bolt carrier: it draws that back, and the closing carrier takes it
// along.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/parts/detail_fixed.h"

// With a `toAngle` of its own it can be turned into a notch at the rear, about its x axis. There it holds the
// carrier back.
class ChargingHandle : public DetailFixed {
public:
    enum State { inSlot, inNotch };

    ChargingHandle() { needs({"moveBoundsObj"}); }  // from its place at rest to the rear end of its slot

    PART(Slide*, slide, "boltCarrier");
    FIELD(Object*, slidePusher);            // riding on the handle: where the closed carrier stands
    FIELD(Object*, handlePusher);           // riding on the carrier: where the handle stands at rest
    FIELD(float, homeSpeed, 0.0f, kFrom0);  // of its own spring, in units for each second; 0 without one
    FIELD(const Clip*, soundForward);
    FIELD(const Clip*, soundBack);
    FIELD(const Clip*, soundLock, nullptr);
    FIELD(const Clip*, soundUnlock, nullptr);

    // Whether it is beside the carrier: what it sits in may come off.
    RULE(Question, reachesSlide);
    // While that holds the carrier also takes it back with it.
    RULE(Question, goesAlong, never);

    // Else the recoil spring would have the last word on where the carrier stands.
    const DetailController* movesAfter() const override { return slide; }
    bool movesItOn() const override { return true; }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    // A hand that leads it straight along the slot means it to leave the notch.
    bool isDrawnForwards() const;

    Object* slotEnd = nullptr;  // where the notch is
};
