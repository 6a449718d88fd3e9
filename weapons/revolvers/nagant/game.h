// The game of the Nagant revolver: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/parts/root_detail.h"
#include "weapons/revolvers/nagant/ramrod.h"

class NagantGameCtrl : public GameController {
public:
    FIELD(RootDetail*, nagantRoot);
    FIELD(nagantRamrod*, ramrodObj);
    FIELD(LockLever*, ramrodTubeObj);
    FIELD(RailPart*, drumAxisObj);
    FIELD(LockLever*, drumDoorObj);
    FIELD(nagantDrum*, drumObj);
    FIELD(DoubleActionTrigger*, triggerObj);
    FIELD(DoubleActionHammer*, hammerObj);
    FIELD(BulletFired*, BulletFiredObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
