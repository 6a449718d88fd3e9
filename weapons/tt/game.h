// The game of the TT pistol: its steps, and what keeps it together.
#pragma once

#include "core/mechanisms/takedown/turned_part.h"
#include "weapons/common/moving_barrel_pistol.h"

class ttGameCtrl : public HammerPistol {
public:
    FIELD(LockLever*, slideStopClip);
    FIELD(TurnedPart*, bushingObj);
    FIELD(RailPart*, housingObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTakeDown();
};
