// The game of the Nagant revolver: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/nagant/ramrod.h"

class NagantGameCtrl : public GameController {
public:
    FIELD(nagantRamrod*, ramrodObj);
    FIELD(LockLever*, ramrodTubeObj);
    FIELD(RailPart*, drumAxisObj);
    PART(LockLever*, drumDoorObj, "gate");
    PART(nagantDrum*, drumObj, "cylinder");
    FIELD(DoubleActionTrigger*, triggerObj);
    FIELD(DoubleActionHammer*, hammerObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
