// The game of the AK rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/covered_action.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/cleaning_kit.h"

class AKGameController : public GameController {
public:
    FIELD(CleaningKit*, penalObj);   // cleaning kit
    FIELD(CleaningRod*, ramrodObj);  // cleaning rod
    FIELD(SnapOnPart*, bayonetObj);
    FIELD(BoxMagazine*, magObj);
    FIELD(FireSelector*, selectorObj);  // its lever also closes the slot in which the carrier's handle runs
    FIELD(LockLever*, gasTubeLockObj);
    FIELD(GasTube*, gasTubeObj);
    FIELD(ReceiverCover*, coverObj);
    FIELD(RecoilRod*, recoilObj);
    FIELD(LiftedCarrier*, slideObj);  // bolt carrier
    FIELD(RotatingBolt*, boltObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(BulletFired*, BulletFiredObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
