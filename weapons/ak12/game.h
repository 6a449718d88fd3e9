// The game of the AK-12: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/takedown/touch_point.h"
#include "weapons/ak12/cover.h"
#include "weapons/ak12/furniture.h"

class ak12GameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    PART(LatchedPart*, caseGripObj, "gripKit");  // the cleaning kit in the grip
    PART(MuzzleDevice*, DTKObj, "muzzleBrake");  // muzzle brake
    FIELD(ak12GasTubeCap*, gasTubeCapObj);
    PART(ak12StockPlastic*, stockPlasticObj, "stock");
    FIELD(TouchPoint*, stockLeverObj);                  // takes hold of the sliding part
    PART(ak12StockRubber*, stockRubberObj, "buttPad");  // butt pad
    PART(RailPart*, caseObj, "cleaningKit");            // the cleaning kit in the stock
    PART(SideFoldingStock*, stockObj, "stockTube");
    FIELD(ak12CoverLock*, coverLockObj);
    FIELD(ak12Cover*, coverObj);
    PART(RecoilRod*, recoilObj, "recoilSpring");
    FIELD(LiftedCarrier*, boltCarrierObj);
    FIELD(RotatingBolt*, boltObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);
    PART(RailSight*, opticsObj, "collimator");
    FIELD(float, nearlyIn, 0.2f, kShare);  // pushed so far in, the cleaning kit in the stock slides home

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
