// The game of the PYa, the MP-443: its levers, and what fires it.
#pragma once

#include "core/mechanisms/takedown/touch_point.h"
#include "weapons/common/moving_barrel_pistol.h"

class PYaGameCtrl : public HammerPistol {
public:
    PART(TouchPoint*, slideStopRemoverObj, "slideStopButton");
    FIELD(FireSelector*, safetyObj);

protected:
    void describe() override;
};
