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
    FIELD(CleaningRod*, ramrodObj);
    FIELD(CleaningKit*, caseObj);
    FIELD(sksBayonet*, bayonetObj);
    FIELD(sksLowered*, woodObj);
    FIELD(CoveredSlide*, slideObj);
    FIELD(RotatingBolt*, boltObj);  // it tilts
    FIELD(SlideStop*, slideStopObj);
    FIELD(DrawnStock*, coverObj);
    FIELD(sksCoverLever*, coverLockObj);
    FIELD(DrawnSpring*, recoilObj);
    FIELD(sksTubeLever*, gasTubeLockObj);
    FIELD(HingedPart*, gasTubeObj);
    FIELD(GasPiston*, pistonObj);
    FIELD(sksPusher*, pusherObj);
    FIELD(sksLowered*, gripObj);  // trigger housing
    FIELD(sksLowered*, magObj);
    FIELD(HingedFloorplate*, magCoverObj);
    FIELD(BuiltInMagazine*, MagazineBulletsObj);
    FIELD(FireSelector*, safetyObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(StripperClip*, clipObj);
    FIELD(LoadingPort*, BulletInserterObj);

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
