// The game of the Walther P38: its barrel is held by a block that locks it to the slide, too.
#pragma once

#include "weapons/common/moving_barrel_pistol.h"

class P38GameCtrl : public HammerPistol {
public:
    FIELD(TakeDownLever*, slideLockObj);
    FIELD(DecockingSafety*, safetyObj);
    FIELD(LockLever*, lockingBlockObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTakeDown();
};
