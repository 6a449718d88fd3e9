// The barrel, which lies fixed on the frame while the pistol fires: a lever keeps it there.
#pragma once

#include "core/mechanisms/action/rail_slide.h"

// Unlocked, it goes a little way forward, clear of the gas piston, and the slide follows it. There it is
// lifted off.
class DEagleBarrel : public DetailDetachable {
public:
    enum Phase { locked, unlocked, lifting };

    FIELD(RailSlide*, slide);
    FIELD(Object*, AttachedBounds);   // from its seat forward
    FIELD(Object*, AttachedBounds1);  // from there up and off
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    // A hand on its lever draws it home.
    RULE(Question, drawnHomeWhen, never);
    // The recoil spring pushes it forward.
    RULE(Question, pushedOutWhen, never);

    float slideRoom = 0;  // how far the slide can follow it, as a share of that one's rails
    bool isSlideTooFar() const;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
