// The game of the AK-12: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/burst.h"
#include "core/mechanisms/takedown/touch_point.h"
#include "core/parts/root_detail.h"
#include "weapons/assault/ak12/cover.h"
#include "weapons/assault/ak12/furniture.h"

class ak12GameCtrl : public GameController {
public:
    FIELD(RootDetail*, AK12Receiver);
    FIELD(BoxMagazine*, magObj);
    FIELD(MagazineCatch*, magLockObj);
    FIELD(LatchedPart*, caseGripObj);  // the cleaning kit in the grip
    FIELD(MuzzleDevice*, DTKObj);      // muzzle brake
    FIELD(ak12GasTubeCap*, gasTubeCapObj);
    FIELD(ak12StockPlastic*, stockPlasticObj);
    FIELD(TouchPoint*, stockLeverObj);        // takes hold of the sliding part
    FIELD(ak12StockRubber*, stockRubberObj);  // butt pad
    FIELD(RailPart*, caseObj);                // the cleaning kit in the stock
    FIELD(SideFoldingStock*, stockObj);
    FIELD(ak12Ring*, ringObj);
    FIELD(ak12CoverLock*, coverLockObj);
    FIELD(ak12Cover*, coverObj);
    FIELD(RecoilRod*, recoilObj);
    FIELD(LiftedCarrier*, boltCarrierObj);
    FIELD(RotatingBolt*, boltObj);
    FIELD(Extractor*, extractorObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(Disconnector*, backSearObj);  // holds the hammer on single fire,
    FIELD(Burst*, ratchetObj);          // and this one after two rounds
    FIELD(AutomaticSear*, searAutoObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(StruckPin*, strikerObj);
    FIELD(RateReducer*, slowerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(RailSight*, opticsObj);
    FIELD(RailSight*, foregripObj);
    FIELD(float, nearlyIn, 0.2f);  // pushed so far in, the cleaning kit in the stock slides home

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
