// What no other rifle has like the G36: a recoil spring that is twisted free.
#pragma once

#include "core/mechanisms/action/thrown_carrier.h"

// Its plate closes the receiver. Twisted from `fromAngle` to `toAngle` it comes out of its lugs.
class g36Recoil : public DrawnStock {
public:
    FIELD(Object*, SeatBounds);  // so far the lugs lead it out as it is twisted
    FIELD(DetailController*, SpringEndObj);

protected:
    void describe(Legs& legs) override;
};
