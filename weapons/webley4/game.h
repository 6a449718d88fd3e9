// The game of the Webley Mk IV: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/webley4/barrel.h"

class webleyGameCtrl : public GameController {
public:
    FIELD(WorkingPin*, gripScrewObj);
    PART(WorkingPin*, gripLObj, "leftGrip");
    PART(WorkingPin*, gripRObj, "rightGrip");
    FIELD(webleyBarrelLock*, barrelLockObj);
    FIELD(webleyBarrel*, barrelObj);
    PART(WorkingPin*, cylCamScrewObj, "camScrew");
    PART(webleyCylCamLever*, cylCamLeverObj, "camLever");
    PART(webleyCyl*, cylObj, "cylinder");
    FIELD(DoubleActionHammer*, hammerObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeCylinder();
};
