// The game of the Simonov SKS-45: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/covered_slide.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/built_in_magazine.h"
#include "core/mechanisms/feeding/loading_port.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "weapons/sks/parts.h"

class sksGameCtrl : public GameController {
public:
    PART(CleaningRod*, ramrodObj, "cleaningRod");
    PART(CleaningKit*, caseObj, "cleaningKit");
    FIELD(sksBayonet*, bayonetObj);
    PART(sksLowered*, woodObj, "stock");
    PART(CoveredSlide*, slideObj, "boltCarrier");
    FIELD(RotatingBolt*, boltObj);  // it tilts
    PART(SlideStop*, slideStopObj, "boltCatch");
    FIELD(DrawnStock*, coverObj);
    PART(sksCoverLever*, coverLockObj, "coverLever");
    PART(DrawnSpring*, recoilObj, "recoilSpring");
    PART(sksTubeLever*, gasTubeLockObj, "gasTubeLever");
    FIELD(HingedPart*, gasTubeObj);
    PART(GasPiston*, pistonObj, "gasPiston");
    FIELD(sksPusher*, pusherObj);
    PART(sksLowered*, gripObj, "triggerHousing");  // trigger housing
    PART(sksLowered*, magObj, "magazineBody");
    PART(HingedFloorplate*, magCoverObj, "floorplate");
    PART(BuiltInMagazine*, MagazineBulletsObj, "cartridges");
    FIELD(FireSelector*, safetyObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);
    PART(StripperClip*, clipObj, "stripperClip");
    PART(LoadingPort*, BulletInserterObj, "loadingPort");

protected:
    void describe() override;

private:
    void describeAction();
    void describeLoading();
    void describeGasSystem();
    void describeFurniture();
    void describeSteps();
    void describeTouch();
};
