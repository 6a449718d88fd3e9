// The game of the M1909 revolver: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/cylinder/cylinder.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "core/mechanisms/takedown/push_rod.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/parts/root_detail.h"
#include "weapons/m1909/crane.h"

class M1909GameCtrl : public GameController {
public:
    FIELD(RootDetail*, m1909FrameObj);
    FIELD(WorkingPin*, gripScrewObj);
    FIELD(WorkingPin*, gripLObj);
    FIELD(WorkingPin*, gripRObj);
    FIELD(WorkingPin*, coverScrew1Obj);  // each fits the other one's hole
    FIELD(WorkingPin*, coverScrew2Obj);
    FIELD(WorkingPin*, coverObj);
    FIELD(WorkingPin*, craneLockObj);
    FIELD(DoubleActionHammer*, hammerObj);
    FIELD(DoubleActionTrigger*, triggerObj);
    FIELD(m1909crane*, craneObj);
    FIELD(PushRod*, cylLockBtnObj);
    FIELD(PushRod*, ejectorObj);
    FIELD(Cylinder*, cylinderObj);
    FIELD(BulletFired*, BulletFiredObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeCylinder();
};
