// A part that is unscrewed and then drawn off: a rod, a cap, or the nut or sleeve that keeps a barrel in.
#pragma once

#include "core/parts/detail_detachable.h"

// Held, it unscrews itself; let go on its thread it goes home again. So it does where it has been put on.
class ScrewedPart : public DetailDetachable {
public:
    enum Phase { screwed, unscrewed };

    FIELD(Object*, AttachedBounds);     // as far as its thread goes, turning from `fromAngle` to `toAngle`
    FIELD(Object*, PreAttachedBounds);  // on from there, off the weapon
    FIELD(float, speed, kAbove0);       // on its thread, in units for each second
    FIELD(Vec3, DetachedAngle);
    // A barrel that stands loose under it: it can be screwed on only over that. A finger that finds it not in
    // its seat has the barrel, unless a stop in the nut takes that along on its way home.
    FIELD(DetailDetachable*, keptBarrel, nullptr);
    FIELD(Object*, barrelStop, nullptr);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
