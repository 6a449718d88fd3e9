// The game of the Webley Mk IV: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/webley4/barrel.h"

class webleyGameCtrl : public GameController {
public:
    FIELD(WorkingPin*, gripScrewObj);
    FIELD(WorkingPin*, gripLObj);
    FIELD(WorkingPin*, gripRObj);
    FIELD(webleyBarrelLock*, barrelLockObj);
    FIELD(webleyBarrel*, barrelObj);
    FIELD(WorkingPin*, cylCamScrewObj);
    FIELD(webleyCylCamLever*, cylCamLeverObj);
    FIELD(webleyCyl*, cylObj);
    FIELD(DoubleActionHammer*, hammerObj);
    FIELD(BulletFired*, BulletFiredObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeCylinder();
};
