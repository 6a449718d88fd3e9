// The game of the FN FAL rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/pull_sear.h"
#include "core/parts/root_detail.h"
#include "weapons/rifles/fnfal/parts.h"

using fnfalMag = BoxMagazine;
using fnfalCover = RailPart;
using fnfalHandler = ChargingHandle;
using fnfalBolt = RotatingBolt;  // it tilts
using fnfalHammer = PulledHammer;
using fnfalSear = PullSear;
using fnfalSearAuto = AutomaticSear;
using fnfalTrigger = LimitedTrigger;
using fnfalSelector = FireSelector;
using fnfalSlideStop = SlideStop;
using fnfalBulletEmmiter = FeedingEmmiter;

class fnfalGameCtrl : public GameController {
public:
    FIELD(RootDetail*, fnfalReceiver);
    FIELD(fnfalMag*, magObj);
    FIELD(MagazineCatch*, magLockObj);
    FIELD(fnfalHandLever*, handLeverObj);
    FIELD(fnfalGasPort*, gasPortObj);
    FIELD(fnfalPiston*, pistonObj);
    FIELD(fnfalLowerLock*, lowerLockObj);
    FIELD(fnfalLower*, lowerObj);
    FIELD(fnfalCover*, coverObj);
    FIELD(fnfalHandler*, handlerObj);
    FIELD(fnfalSlide*, slideObj);
    FIELD(fnfalBolt*, boltObj);
    FIELD(fnfalTrigger*, triggerObj);
    FIELD(fnfalSelector*, selectorObj);
    FIELD(fnfalHammer*, hammerObj);
    FIELD(fnfalSearAuto*, searAutoObj);
    FIELD(fnfalSear*, searObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(fnfalBulletEmmiter*, BulletEmmiterObj);
    FIELD(fnfalSlideStop*, slideStopObj);
    FIELD(Extractor*, extractorObj);
    FIELD(Object*, barrelObj);
    FIELD(Object*, woodStockObj);
    FIELD(Object*, woodHandguardObj);
    FIELD(Object*, gripObj);
    FIELD(Object*, gasTubeObj);
    FIELD(Object*, recoilTubeObj);

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeLooks();
};
