// A safety that is a lever of its own, beside the fire selector or without one.
#pragma once

#include "core/mechanisms/fire_control/selector.h"

// Off at `fromAngle`, on at `toAngle`. Every game begins with it off; the weapon says what it stops.
class SafetyLever : public Selector {
public:
    enum State { off, on };

protected:
    void describe(Legs& legs) override { restAt(legs, {{off, "off", &fromAngle}, {on, "on", &toAngle}}); }
};
