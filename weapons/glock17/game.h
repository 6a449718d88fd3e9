// The game of the Glock 17: its slide lock, and what fires it.
#pragma once

#include "core/mechanisms/fire_control/striker_trigger.h"
#include "weapons/common/moving_barrel_pistol.h"

// Two tabs that are drawn down. Then the slide goes forward over the lock, and can be taken off.
class Glock17_slideLock : public DetailFixed {
public:
    enum State { up, down };

    Glock17_slideLock() { needs({"moveBoundsObj"}); }  // from its place at rest to where the slide passes

protected:
    void describe(Legs& legs) override;
};

class Glock17GameController : public MovingBarrelPistol {
public:
    FIELD(Glock17_slideLock*, slideLockObj);
    FIELD(SearTrigger*, triggerObj);
    FIELD(Striker*, firingPinObj);

protected:
    void describe() override;
};
