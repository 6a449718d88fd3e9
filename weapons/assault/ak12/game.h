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

using ak12Mag = BoxMagazine;
using ak12CaseGrip = LatchedPart;
using ak12Case = RailPart;
using ak12DTK = MuzzleDevice;
using ak12Stock = SideFoldingStock;
using ak12StockLever = TouchPoint;  // takes hold of the sliding part
using ak12Recoil = RecoilRod;
using ak12BoltCarrier = LiftedCarrier;
using ak12Bolt = RotatingBolt;
using ak12Selector = FireSelector;
using ak12Hammer = SearedHammer;
using ak12SearAuto = AutomaticSear;
using ak12Trigger = HookedTrigger;
using ak12BulletEmmiter = FeedingEmmiter;
using ak12Optics = RailSight;
using ak12Foregrip = RailSight;

class ak12GameCtrl : public GameController {
public:
    FIELD(RootDetail*, AK12Receiver);
    FIELD(ak12Mag*, magObj);
    FIELD(MagazineCatch*, magLockObj);
    FIELD(ak12CaseGrip*, caseGripObj);  // the cleaning kit in the grip
    FIELD(ak12DTK*, DTKObj);            // muzzle brake
    FIELD(ak12GasTubeCap*, gasTubeCapObj);
    FIELD(ak12StockPlastic*, stockPlasticObj);
    FIELD(ak12StockLever*, stockLeverObj);
    FIELD(ak12StockRubber*, stockRubberObj);  // butt pad
    FIELD(ak12Case*, caseObj);                // the cleaning kit in the stock
    FIELD(ak12Stock*, stockObj);
    FIELD(ak12Ring*, ringObj);
    FIELD(ak12CoverLock*, coverLockObj);
    FIELD(ak12Cover*, coverObj);
    FIELD(ak12Recoil*, recoilObj);
    FIELD(ak12BoltCarrier*, boltCarrierObj);
    FIELD(ak12Bolt*, boltObj);
    FIELD(Extractor*, extractorObj);
    FIELD(ak12Selector*, selectorObj);
    FIELD(ak12Hammer*, hammerObj);
    FIELD(Disconnector*, backSearObj);  // holds the hammer on single fire,
    FIELD(Burst*, ratchetObj);          // and this one after two rounds
    FIELD(ak12SearAuto*, searAutoObj);
    FIELD(ak12Trigger*, triggerObj);
    FIELD(StruckPin*, strikerObj);
    FIELD(RateReducer*, slowerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(ak12BulletEmmiter*, BulletEmmiterObj);
    FIELD(ak12Optics*, opticsObj);
    FIELD(ak12Foregrip*, foregripObj);
    FIELD(Object*, BarrelObj);
    FIELD(Object*, PlasticObj);  // handguard
    FIELD(Object*, GripObj);
    FIELD(float, nearlyIn, 0.2f);  // pushed so far in, the cleaning kit in the stock slides home

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeLooks();
};
