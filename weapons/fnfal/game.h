// The game of the FN FAL rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/pull_sear.h"
#include "weapons/fnfal/parts.h"

class fnfalGameCtrl : public GameController {
public:
    FIELD(BoxMagazine*, magObj);
    FIELD(fnfalHandLever*, handLeverObj);
    FIELD(fnfalGasPort*, gasPortObj);
    FIELD(fnfalPiston*, pistonObj);
    FIELD(fnfalLowerLock*, lowerLockObj);
    FIELD(fnfalLower*, lowerObj);
    FIELD(RailPart*, coverObj);
    FIELD(ChargingHandle*, handlerObj);
    FIELD(fnfalSlide*, slideObj);
    FIELD(RotatingBolt*, boltObj);  // it tilts
    FIELD(LimitedTrigger*, triggerObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(PulledHammer*, hammerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
