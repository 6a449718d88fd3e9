// The game of the Beretta M9: its levers, and what fires it.
#pragma once

#include "weapons/common/moving_barrel_pistol.h"

class BerettaM9_GameCtrl : public HammerPistol {
public:
    FIELD(TakeDownLever*, slideLockObj);
    FIELD(DecockingSafety*, safetyObj);

protected:
    void describe() override;
};
