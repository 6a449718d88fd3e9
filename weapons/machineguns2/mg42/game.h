// The game of the MG 42 machine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/action/roller_bolt.h"
#include "core/mechanisms/feeding/belt.h"
#include "core/mechanisms/feeding/feed_cover.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/furniture/folding_sight.h"
#include "core/mechanisms/takedown/falling_insert.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/parts/root_detail.h"
#include "weapons/machineguns2/mg42/action.h"

using mg42FlashHider = MuzzleDevice;
using mg42GasBooster = FallingInsert;
using mg42Sights = FoldingSight;
using mg42GripPin = WorkingPin;
using mg42Grip = HingedPart;
using mg42BipodsHead = Bipod;
using mg42BipodLeg = BipodLeg;
using mg42Cover = FeedCover;
using mg42CoverPin = WorkingPin;
using mg42Stock = TurnedPart;
using mg42Bolt = RollerBolt;
using mg42BoltPusher = RailPart;
using mg42BoltLocker = FallingInsert;
using mg42BoltFiringPin = FallingInsert;
using mg42BoltEjector = FallingInsert;
using mg42BoltEjectorBar = FallingInsert;
using mg42BarrelDoor = LockLever;
using mg42BarrelBushing = RailPart;
using mg42Trigger = OpenBoltTrigger;
using mg42Safety = SlidingSwitch;
using mg42BulletEmmiter = FeedingEmmiter;
using mg42Belt = Belt;

class mg42GameCtrl : public GameController {
public:
    FIELD(RootDetail*, mg42Root);
    FIELD(mg42FlashHider*, flashHiderObj);
    FIELD(mg42GasBooster*, gasBoosterObj);
    FIELD(mg42Sights*, sightFrontObj);
    FIELD(mg42Sights*, sightRearObj);
    FIELD(mg42GripPin*, gripPinObj);
    FIELD(mg42Grip*, gripObj);
    FIELD(mg42BipodsRoot*, bipodsRootObj);
    FIELD(mg42BipodsHead*, bipodsHeadObj);
    FIELD(mg42BipodLeg*, legLObj);
    FIELD(mg42BipodLeg*, legRObj);
    FIELD(mg42Cover*, coverObj);
    FIELD(mg42FeedTray*, feedTrayObj);
    FIELD(mg42CoverPin*, coverPinObj);
    FIELD(mg42Stock*, stockObj);
    FIELD(mg42Buffer*, bufferObj);
    FIELD(mg42RecoilSpring*, recoilObj);
    FIELD(mg42CockingSlide*, cockingSlideObj);
    FIELD(mg42Slide*, slideObj);
    FIELD(mg42Barrel*, barrelObj);
    FIELD(mg42BarrelBushing*, barrelBushingObj);
    FIELD(mg42BarrelDoor*, barrelDoorObj);
    FIELD(mg42Bolt*, boltObj);
    FIELD(mg42BoltLocker*, boltLockerObj);
    FIELD(mg42BoltFiringPin*, firingPinObj);
    FIELD(mg42BoltEjector*, ejectorObj);
    FIELD(mg42BoltPusher*, boltPusherObj);
    FIELD(mg42BoltEjectorBar*, ejectorBarObj);
    FIELD(mg42Trigger*, triggerObj);
    FIELD(mg42Safety*, safetyObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(mg42BulletEmmiter*, BulletEmmiterObj);
    FIELD(mg42Belt*, beltObj);
    FIELD(Extractor*, extractorObj);

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeOrder();
    void describeAction();
    void describeLooks();
};
