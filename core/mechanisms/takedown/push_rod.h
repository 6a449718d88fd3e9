// What a finger pushes along its path against a spring: the rod of an ejector, a latch.
#pragma once

#include "core/parts/detail_fixed.h"

class PushRod : public DetailFixed {
public:
    enum State { out, pressed };

    PushRod() { needs({"moveBoundsObj"}); }  // from its rest to where it is pushed

    FIELD(float, pushSpeed, 0.0f, kFrom0);     // held, it goes there by itself; 0 where it follows the finger
    FIELD(float, returnSpeed, 1.0f, kAbove0);  // both in units for each second
    FIELD(const Clip*, soundPush, nullptr);
    FIELD(const Clip*, soundRelease, nullptr);

protected:
    void describe(Legs& legs) override;
};
