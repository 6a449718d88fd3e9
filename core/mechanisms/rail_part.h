// A part that slides on and off along a rail.
#pragma once

#include "core/parts/detail_detachable.h"

class RailPart : public DetailDetachable {
public:
    enum Phase { inside };

    FIELD(Object*, AttachedBounds);  // from its seat to where it comes off
    FIELD(Object*, DetachedBounds);
    FIELD(float, homeSpeed, 1.0f);  // let go on the rail it slides home so fast, in units for each second
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

protected:
    void describe(Legs& legs) override;
};
