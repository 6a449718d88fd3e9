// The game of the GSh-18: its steps, and what keeps its slide on.
#pragma once

#include "core/mechanisms/fire_control/striker_trigger.h"
#include "weapons/common/moving_barrel_pistol.h"
#include "weapons/gsh18/lock.h"

class gsh18GameCtrl : public MovingBarrelPistol {
public:
    FIELD(gsh18Bolt*, boltObj);
    PART(Striker*, firepinObj, "firingPin");
    FIELD(StrikerTrigger*, triggerObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeSlide();
};
