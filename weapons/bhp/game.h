// The game of the Browning Hi-Power: its levers, and what fires it.
#pragma once

#include "weapons/bhp/slide.h"
#include "weapons/common/moving_barrel_pistol.h"

class bhpGameCtrl : public HammerPistol {
public:
    FIELD(FireSelector*, safetyObj);
    FIELD(Vec3, safetyStop);  // so far that gives while the hammer is not cocked

protected:
    void describe() override;
};
