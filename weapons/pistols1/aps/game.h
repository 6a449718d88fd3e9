// The game of the Stechkin machine pistol: its parts, its steps and what must hold for each of them.
#pragma once

#include "weapons/pistols1/aps/firing_group.h"
#include "weapons/pistols1/blowback/game.h"

class APSGameController : public BlowbackGame {
public:
    FIELD(APS_perevodchik*, objPerevodchik);  // fire selector
    FIELD(APS_razobshitel*, objRazobshitel);  // disconnector
    FIELD(APS_zamedlitel*, objZamedlitel);    // rate retarder

    BlowbackSafety& safety() const override { return *objPerevodchik; }

protected:
    void describe() override;
};
