// The game of the KRISS Vector submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/action/swing_handle.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/folding_sight.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/push_rod.h"
#include "core/mechanisms/takedown/rail_part.h"

class vectorGameCtrl : public GameController {
public:
    // The first three hold the receiver on the frame, the last two the recoil assembly in it.
    enum Hole { front, middle, rear, underBlock };

    PART(BoxMagazine*, magObj, "magazine");
    PART(FoldingSight*, sightFrontObj, "frontSight");
    PART(FoldingSight*, sightRearObj, "rearSight");
    FIELD(SideFoldingStock*, stockObj);
    PART(SnapOnPart*, pinStockObj, "stockPin");
    PART(SnapOnPart*, caseObj, "gripKit");  // the kit in the grip
    PART(WorkingPin*, pin0Obj, "frontPin");
    PART(WorkingPin*, pin1Obj, "middlePin");
    PART(WorkingPin*, pin2Obj, "rearPin");
    PART(WorkingPin*, pin3Obj, "blockPin");
    FIELD(LatchedPart*, upperObj);                    // with grip, trigger group and stock
    PART(LatchedPart*, recoilObj, "recoilAssembly");  // the falling block on its springs
    FIELD(LiftedSlide*, boltObj);
    PART(ChargingHandle*, boltPusherObj, "chargingHandle");
    FIELD(SwingHandle*, chargingLeverObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SafetyLever*, safetyObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(SlideStop*, slideStopObj);
    PART(PushRod*, slideStopOnBtnObj, "holdOpenButton");
    PART(TouchPoint*, slideStopOffBtnObj, "boltRelease");
    PART(MuzzleDevice*, nutObj, "muzzleNut");

protected:
    void describe() override;

private:
    std::vector<WorkingPin*> pins() const { return {pin0Obj, pin1Obj, pin2Obj, pin3Obj}; }
    // Some pin sits in one of these holes.
    Condition isPinned(const std::vector<int>& holes) const;
    void describeSteps();
    void describeTouch();
    void describeOrder();
    void describeStock();
};
