// The game of the CZ 75: its levers, and what fires it.
#pragma once

#include "weapons/common/moving_barrel_pistol.h"

class cz75GameCtrl : public HammerPistol {
public:
    FIELD(FireSelector*, safetyObj);

protected:
    void describe() override;
};
