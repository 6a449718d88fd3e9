// The game of the Stechkin machine pistol: it fires in bursts, and its trigger hangs in the guard.
#pragma once

#include "weapons/aps/firing_group.h"
#include "weapons/common/fixed_barrel_pistol.h"

class APSGameController : public FixedBarrelPistol {
public:
    FIELD(APS_zamedlitel*, retarderObj);

protected:
    void describe() override;
};
