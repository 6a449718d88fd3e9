// The game of the AK rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/covered_action.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "core/parts/root_detail.h"

using akSlide = LiftedCarrier;
using akBolt = RotatingBolt;
using akRecoil = RecoilRod;
using akCover = ReceiverCover;
using akGasTube = GasTube;
using akGasTubeLock = LockLever;
using akRamrod = CleaningRod;
using akPenal = CleaningKit;
using akBayonet = SnapOnPart;
using akSelector = FireSelector;  // its lever also closes the slot in which the carrier's handle runs
using akTrigger = HookedTrigger;
using akHammer = SearedHammer;
using akBackSear = Disconnector;  // holds the hammer on single fire
using akAutoSear = AutomaticSear;
using akBulletEmmiter = FeedingEmmiter;
using akStriker = StruckPin;

class AKGameController : public GameController {
public:
    FIELD(RootDetail*, AKRoot);
    FIELD(akPenal*, penalObj);    // cleaning kit
    FIELD(akRamrod*, ramrodObj);  // cleaning rod
    FIELD(akBayonet*, bayonetObj);
    FIELD(BoxMagazine*, magObj);
    FIELD(MagazineCatch*, magLockObj);
    FIELD(akSelector*, selectorObj);
    FIELD(akGasTubeLock*, gasTubeLockObj);
    FIELD(akGasTube*, gasTubeObj);
    FIELD(akCover*, coverObj);
    FIELD(akRecoil*, recoilObj);
    FIELD(akSlide*, slideObj);  // bolt carrier
    FIELD(akBolt*, boltObj);
    FIELD(Extractor*, extractorObj);
    FIELD(akAutoSear*, autoSearObj);
    FIELD(akTrigger*, triggerObj);
    FIELD(akHammer*, hammerObj);
    FIELD(akBackSear*, backSearObj);
    FIELD(akBulletEmmiter*, BulletEmmiterObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(akStriker*, strikerObj);  // firing pin
    FIELD(Object*, BarrelObj);
    FIELD(Object*, WoodObj);  // lower handguard
    FIELD(Object*, GazTubeWoodObj);
    FIELD(Object*, ButtstockWoodObj);

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeLooks();
};
