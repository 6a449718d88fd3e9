// The game of the Winchester 1873: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "weapons/win1873/action.h"

class win1873GameCtrl : public GameController {
public:
    FIELD(WorkingPin*, gripScrew1Obj);  // both hold the stock,
    FIELD(WorkingPin*, gripScrew2Obj);
    FIELD(WorkingPin*, gripScrewRObj);  // and these the lower tang
    FIELD(WorkingPin*, gripScrewLObj);
    FIELD(LatchedPart*, stockObj);
    FIELD(WorkingPin*, plateScrewObj);
    FIELD(WorkingPin*, leverScrewObj);
    FIELD(WorkingPin*, plateRObj);
    FIELD(WorkingPin*, plateLObj);
    FIELD(win1873Lever*, leverObj);
    FIELD(win1873LeverLock*, leverLockObj);
    FIELD(win1873Geared*, linkRObj);
    FIELD(win1873Geared*, linkLObj);
    FIELD(LiftedSlide*, slideObj);  // bolt
    FIELD(win1873Pivot*, pinBObj);  // joins links and receiver
    FIELD(WorkingPin*, pinFObj);    // joins links and bolt
    FIELD(WorkingPin*, pinCObj);    // holds lever and carrier lever
    FIELD(win1873Geared*, carrierLeverObj);
    FIELD(win1873Carrier*, carrierObj);
    FIELD(win1873DustCover*, dustCoverObj);
    FIELD(RailPart*, gripObj);       // lower tang
    FIELD(RailPart*, retracterObj);  // draws the firing pin back
    FIELD(RailPart*, strikerObj);
    FIELD(DoubleActionHammer*, hammerObj);
    FIELD(DoubleActionTrigger*, triggerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(ShellLifter*, BulletLifterObj);
    FIELD(TubeMagazine*, BulletsMagObj);
    FIELD(win1873Gate*, BulletInserterObj);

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
