// Two plates, one on each side, that lock a bolt: they come off and go on together.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/takedown/rail_part.h"

// Each is spread, to `lockedAngle`, while the bolt is closed. A finger that carries one has the other one
// too.
class LockingFlap : public RailPart {
public:
    FIELD(Vec3, lockedAngle);
    FIELD(LockingFlap*, other);
    FIELD(Slide*, boltCarrier);
    // Held, so fast by itself, in units for each second; 0 where it is drawn.
    FIELD(float, worksOut, 0.0f, kFrom0);

    const DetailController* movesAfter() const override { return boltCarrier; }
    void onTouchUp() override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    void spread();
    void takeOtherAlong();
};
