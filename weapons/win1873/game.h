// The game of the Winchester 1873: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "weapons/win1873/action.h"

class win1873GameCtrl : public GameController {
public:
    PART(WorkingPin*, gripScrew1Obj, "upperStockScrew");  // both hold the stock,
    PART(WorkingPin*, gripScrew2Obj, "lowerStockScrew");
    PART(WorkingPin*, gripScrewRObj, "rightTangScrew");  // and these the lower tang
    PART(WorkingPin*, gripScrewLObj, "leftTangScrew");
    FIELD(LatchedPart*, stockObj);
    FIELD(WorkingPin*, plateScrewObj);
    FIELD(WorkingPin*, leverScrewObj);
    PART(WorkingPin*, plateRObj, "rightPlate");
    PART(WorkingPin*, plateLObj, "leftPlate");
    FIELD(win1873Lever*, leverObj);
    FIELD(win1873LeverLock*, leverLockObj);
    PART(win1873Geared*, linkRObj, "rightLink");
    PART(win1873Geared*, linkLObj, "leftLink");
    FIELD(LiftedSlide*, slideObj);              // bolt
    PART(win1873Pivot*, pinBObj, "linkPivot");  // joins links and receiver
    PART(WorkingPin*, pinFObj, "linkPin");      // joins links and bolt
    PART(WorkingPin*, pinCObj, "carrierPin");   // holds lever and carrier lever
    FIELD(win1873Geared*, carrierLeverObj);
    FIELD(win1873Carrier*, carrierObj);
    FIELD(win1873DustCover*, dustCoverObj);
    PART(RailPart*, gripObj, "tang");            // lower tang
    PART(RailPart*, retracterObj, "retractor");  // draws the firing pin back
    PART(RailPart*, strikerObj, "firingPin");
    FIELD(DoubleActionHammer*, hammerObj);
    FIELD(DoubleActionTrigger*, triggerObj);
    PART(ShellLifter*, BulletLifterObj, "liftedShell");
    PART(TubeMagazine*, BulletsMagObj, "shells");
    PART(win1873Gate*, BulletInserterObj, "tubePort");

protected:
    void describe() override;

private:
    void describeAction();
    void describeFeeding();
    void describeSteps();
    void describeOrder();
    void describeTouch();
    // How far the links have drawn the bolt back, from 0 to 1.
    float drawnByLinks() const;
};
