// The game of the Makarov pistol: its parts, its steps and what must hold for each of them.
#pragma once

#include "weapons/pistols1/blowback/game.h"

class PMGameController : public BlowbackGame {
public:
    FIELD(BlowbackSafety*, objPredohr);  // safety lever

    BlowbackSafety& safety() const override { return *objPredohr; }

protected:
    void describe() override;
};
