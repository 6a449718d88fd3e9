// The game of the AN-94: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/parts/root_detail.h"
#include "weapons/assault4/an94/feed.h"
#include "weapons/assault4/an94/fire_control.h"

using an94DTK = MuzzleDevice;
using an94Stock = SideFoldingStock;
using an94Case = CleaningKit;
using an94Ramrod1 = CleaningRod;
using an94Mag = BoxMagazine;
using an94GripLock = LockLever;
using an94Grip = LatchedPart;
using an94CoverLock = LockLever;
using an94Cover = HingedPart;
using an94Bolt = RotatingBolt;
using an94Buffer = HingedPart;
using an94Wheel = WorkingPin;
using an94SearPlate = FireSelector;
using an94Safety = SlidingSwitch;
using an94BulletEmmiter2 = FeedingEmmiter;

// The second piece of the cleaning rod rises to the hole in the butt when the first one is out.
class an94Ramrod2 : public DetailDetachable {
public:
    enum Phase { stored, drawn };

    FIELD(Object*, AttachedBounds0);  // up to the hole,
    FIELD(Object*, AttachedBounds);   // and out of it
    FIELD(Object*, DetachedBounds);
    FIELD(an94Ramrod1*, firstPiece);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
};

class an94GameCtrl : public GameController {
public:
    FIELD(RootDetail*, AN94Receiver);  // the housing
    FIELD(an94DTK*, dtkObj);           // muzzle brake
    FIELD(an94Stock*, stockObj);
    FIELD(an94Case*, caseObj);  // cleaning kit
    FIELD(an94Ramrod1*, ramrod1Obj);
    FIELD(an94Ramrod2*, ramrod2Obj);
    FIELD(an94Mag*, magObj);
    FIELD(MagazineCatch*, magLockObj);
    FIELD(an94GripLock*, gripLockObj);
    FIELD(an94Grip*, gripObj);
    FIELD(an94CoverLock*, coverLockObj);
    FIELD(an94Cover*, coverObj);
    FIELD(an94FiringDevice*, firingDeviceObj);
    FIELD(an94Slide*, slideObj);  // bolt carrier
    FIELD(an94Bolt*, boltObj);
    FIELD(Extractor*, extractorObj);
    FIELD(an94Pusher*, pusherObj);
    FIELD(an94CableEnd*, cableEndObj);
    FIELD(an94Buffer*, bufferObj);  // with the spring of the hammer
    FIELD(an94Wheel*, wheelObj);    // pulley
    FIELD(an94Hammer*, hammerObj);
    FIELD(an94Trigger*, triggerObj);
    FIELD(an94SearPlate*, searPlateObj);  // fire selector
    FIELD(an94Sear*, searObj);
    FIELD(an94Safety*, safetyObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(an94BulletEmmiter*, BulletEmmiterObj);    // on its way to the feed position,
    FIELD(an94BulletEmmiter2*, BulletEmmiterObj2);  // and from there through the chamber
    FIELD(Object*, StockPlasticObj);
    FIELD(Object*, BarrelObj);
    FIELD(float, nearlyShut, 0.15f);  // as a share of the carrier's travel

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeLooks();
};
