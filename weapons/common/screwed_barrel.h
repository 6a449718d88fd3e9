// A barrel that stands loose in the front of its receiver, and the nut or sleeve that is screwed on over it.
#pragma once

#include "core/parts/detail_detachable.h"

class ScrewedBarrel : public DetailDetachable {
public:
    enum Phase { seated, unseated };

    FIELD(Object*, AttachedBounds);  // from its seat out of the receiver
    FIELD(Object*, DetachedBounds);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    // A closing bolt shoves it a little way out of its seat.
    void PushBySlide() {
        if (AttachedPhase == seated) way().take(unseated);
    }

protected:
    void describe(Legs& legs) override;
};

// Held, it unscrews itself; then it can be drawn off over the barrel.
class BarrelNut : public DetailDetachable {
public:
    enum Phase { screwed, unscrewed };

    FIELD(Object*, AttachedBounds);     // as far as its thread goes
    FIELD(Object*, PreAttachedBounds);  // on from there, off the barrel
    FIELD(Object*, DetachedBounds);
    FIELD(ScrewedBarrel*, barrel);
    FIELD(Object*, barrelStop, nullptr);  // in it: takes the barrel along on its way home
    FIELD(float, speed);
    FIELD(Vec3, DetachedAngle);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
