// The game of the AK rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_carrier.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/cleaning_kit.h"

class AKGameController : public GameController {
public:
    PART(CleaningKit*, penalObj, "cleaningKit");   // cleaning kit
    PART(CleaningRod*, ramrodObj, "cleaningRod");  // cleaning rod
    FIELD(SnapOnPart*, bayonetObj);
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(FireSelector*, selectorObj);  // its lever also closes the slot in which the carrier's handle runs
    FIELD(LockLever*, gasTubeLockObj);
    FIELD(GasTube*, gasTubeObj);
    FIELD(ReceiverCover*, coverObj);
    PART(RecoilRod*, recoilObj, "recoilSpring");
    PART(LiftedCarrier*, slideObj, "boltCarrier");  // bolt carrier
    FIELD(RotatingBolt*, boltObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SearedHammer*, hammerObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
