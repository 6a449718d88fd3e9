// The game of the AK-12: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/takedown/touch_point.h"
#include "weapons/ak12/cover.h"
#include "weapons/ak12/furniture.h"

class ak12GameCtrl : public GameController {
public:
    FIELD(BoxMagazine*, magObj);
    FIELD(LatchedPart*, caseGripObj);  // the cleaning kit in the grip
    FIELD(MuzzleDevice*, DTKObj);      // muzzle brake
    FIELD(ak12GasTubeCap*, gasTubeCapObj);
    FIELD(ak12StockPlastic*, stockPlasticObj);
    FIELD(TouchPoint*, stockLeverObj);        // takes hold of the sliding part
    FIELD(ak12StockRubber*, stockRubberObj);  // butt pad
    FIELD(RailPart*, caseObj);                // the cleaning kit in the stock
    FIELD(SideFoldingStock*, stockObj);
    FIELD(ak12CoverLock*, coverLockObj);
    FIELD(ak12Cover*, coverObj);
    FIELD(RecoilRod*, recoilObj);
    FIELD(LiftedCarrier*, boltCarrierObj);
    FIELD(RotatingBolt*, boltObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(RailSight*, opticsObj);
    FIELD(float, nearlyIn, 0.2f);  // pushed so far in, the cleaning kit in the stock slides home

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
