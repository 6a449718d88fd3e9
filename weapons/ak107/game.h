// The game of the AK-107: its parts, its steps and what must hold for each of
// them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "weapons/ak107/counter_slide.h"

class ak107GameCtrl : public GameController {
public:
    PART(MuzzleDevice*, dtkObj, "muzzleBrake");    // muzzle brake
    PART(CleaningRod*, ramrodObj, "cleaningRod");  // cleaning rod
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(SideFoldingStock*, stockObj);
    PART(CleaningKit*, caseObj, "cleaningKit");  // cleaning kit
    FIELD(LockLever*, coverLockObj);
    PART(ReceiverCover*, coverBackObj, "cover");
    FIELD(HingedPart*, coverFrontObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(ak107CounterSlideBlock*, counterSlideBlockObj);
    PART(RecoilRod*, recoilObj, "recoilSpring");
    PART(ak107Slide*, slideObj, "boltCarrier");  // bolt carrier
    FIELD(RotatingBolt*, boltObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(float, unfoldingJolt, 0.5f, kShare);  // how far the stock that is freed pushes
                                                // in the trap of the cleaning kit

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
