// The game of the Makarov pistol: its parts, its steps and what must hold for each of them.
#pragma once

#include "weapons/pistols1/blowback/game.h"

class PMGameController : public BlowbackGame {
public:
    FIELD(RootDetail*, PM_rama);
    FIELD(BlowbackSafety*, objPredohr);    // safety lever
    FIELD(DetailController*, objRukoyat);  // grip

    BlowbackSafety& safety() const override { return *objPredohr; }

protected:
    void describe() override;
};
