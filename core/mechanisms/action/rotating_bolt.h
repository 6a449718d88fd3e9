// A bolt that the travel of its carrier turns free, and that comes out of the carrier when that is off the
// weapon.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/takedown/rail_part.h"

// A weapon adds what else must hold, such as pins that are out.
class RotatingBolt : public DetailDetachable {
public:
    enum Phase { inside, comingOut };

    FIELD(Slide*, boltCarrier);
    FIELD(WorkingPin*, camPin,
          nullptr);                    // keeps it in the carrier; who takes hold of the bolt has that in hand
    FIELD(int, axis, 0, Range{0, 2});  // about which it turns: 0 for the bore, 1 for one that tilts
    FIELD(Object*, LockedBounds);    // in the carrier, from locked, at `fromAngle`, to unlocked, at `toAngle`
    FIELD(Object*, AttachedBounds);  // from either end of that out of the carrier
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    const DetailController* movesAfter() const override { return boltCarrier; }

protected:
    void describe(Legs& legs) override;
    void afterOnStart() override;
    void afterOnUpdate() override;
};
