// The game of the AK-107: its parts, its steps and what must hold for each of
// them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "weapons/ak107/counter_slide.h"

class ak107GameCtrl : public GameController {
public:
    FIELD(MuzzleDevice*, dtkObj);    // muzzle brake
    FIELD(CleaningRod*, ramrodObj);  // cleaning rod
    FIELD(BoxMagazine*, magObj);
    FIELD(SideFoldingStock*, stockObj);
    FIELD(CleaningKit*, caseObj);  // cleaning kit
    FIELD(LockLever*, coverLockObj);
    FIELD(ReceiverCover*, coverBackObj);
    FIELD(HingedPart*, coverFrontObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(ak107CounterSlideBlock*, counterSlideBlockObj);
    FIELD(RecoilRod*, recoilObj);
    FIELD(ak107Slide*, slideObj);  // bolt carrier
    FIELD(RotatingBolt*, boltObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(float, unfoldingJolt, 0.5f);  // how far the stock that is freed pushes
                                        // in the trap of the cleaning kit

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
