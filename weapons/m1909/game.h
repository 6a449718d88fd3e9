// The game of the M1909 revolver: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/cylinder/cylinder.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "core/mechanisms/takedown/push_rod.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/m1909/crane.h"

class M1909GameCtrl : public GameController {
public:
    FIELD(WorkingPin*, gripScrewObj);
    PART(WorkingPin*, gripLObj, "leftGrip");
    PART(WorkingPin*, gripRObj, "rightGrip");
    PART(WorkingPin*, coverScrew1Obj, "frontPlateScrew");  // each fits the other one's hole
    PART(WorkingPin*, coverScrew2Obj, "rearPlateScrew");
    PART(WorkingPin*, coverObj, "sidePlate");
    FIELD(WorkingPin*, craneLockObj);
    FIELD(DoubleActionHammer*, hammerObj);
    FIELD(DoubleActionTrigger*, triggerObj);
    FIELD(m1909crane*, craneObj);
    PART(PushRod*, cylLockBtnObj, "latch");
    PART(PushRod*, ejectorObj, "ejectorRod");
    FIELD(Cylinder*, cylinderObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeCylinder();
};
