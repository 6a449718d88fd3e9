// The game of the Makarov pistol: its steps, in which the safety is put on again.
#pragma once

#include "weapons/common/fixed_barrel_pistol.h"

class PMGameController : public FixedBarrelPistol {
protected:
    void describe() override;
};
