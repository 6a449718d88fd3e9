// What no other rifle has like the G36: the rod between gas piston and carrier, and a recoil spring that is
// twisted free.
#pragma once

#include "core/mechanisms/action/thrown_carrier.h"

// It rests against the piston. Pushed back, it can be lifted out of its bearing and drawn off forwards.
class g36OpRod : public DetailDetachable {
public:
    enum Phase { seated, lifted };

    FIELD(Object*, AttachedBounds);     // from its rest to where it is free
    FIELD(Object*, PreAttachedBounds);  // from there off the weapon, at `toAngle`
    FIELD(Object*, DetachedBounds);
    FIELD(DetailDetachable*, piston);
    FIELD(Object*, Piston2OprodPusherPoint);  // rides on the piston, at the resting rod
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// Its plate closes the receiver. Twisted from `fromAngle` to `toAngle` it comes out of its lugs.
class g36Recoil : public DrawnStock {
public:
    FIELD(Object*, SeatBounds);  // so far the lugs lead it out as it is twisted
    FIELD(DetailController*, SpringEndObj);

protected:
    void describe(Legs& legs) override;
};
