// The game of the FN FAL rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/pull_sear.h"
#include "weapons/fnfal/parts.h"

class fnfalGameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    PART(fnfalHandLever*, handLeverObj, "carryingHandle");
    PART(fnfalGasPort*, gasPortObj, "gasPlug");
    PART(fnfalPiston*, pistonObj, "gasPiston");
    PART(fnfalLowerLock*, lowerLockObj, "takedownLever");
    FIELD(fnfalLower*, lowerObj);
    FIELD(RailPart*, coverObj);
    PART(ChargingHandle*, handlerObj, "chargingHandle");
    PART(fnfalSlide*, slideObj, "boltCarrier");
    FIELD(RotatingBolt*, boltObj);  // it tilts
    FIELD(LimitedTrigger*, triggerObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(PulledHammer*, hammerObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
