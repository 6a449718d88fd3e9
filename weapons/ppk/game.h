// The game of the Walther PPK: its steps, and what its hammer stop and its slide stop do.
#pragma once

#include "weapons/common/fixed_barrel_pistol.h"

class PPKGameCtrl : public FixedBarrelPistol {
protected:
    void describe() override;
};
