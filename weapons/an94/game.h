// The game of the AN-94: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "weapons/an94/feed.h"
#include "weapons/an94/fire_control.h"

// The second piece of the cleaning rod rises to the hole in the butt when the first one is out.
class an94Ramrod2 : public DetailDetachable {
public:
    enum Phase { stored, drawn };

    FIELD(Object*, AttachedBounds0);  // up to the hole,
    FIELD(Object*, AttachedBounds);   // and out of it
    FIELD(CleaningRod*, cleaningRodFront);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    bool isStowed() const override { return true; }

protected:
    void describe(Legs& legs) override;
};

class an94GameCtrl : public GameController {
public:
    PART(MuzzleDevice*, dtkObj, "muzzleBrake");  // muzzle brake
    FIELD(SideFoldingStock*, stockObj);
    PART(CleaningKit*, caseObj, "cleaningKit");  // cleaning kit
    PART(CleaningRod*, ramrod1Obj, "cleaningRodFront");
    PART(an94Ramrod2*, ramrod2Obj, "cleaningRodRear");
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(LockLever*, gripLockObj);
    FIELD(LatchedPart*, gripObj);
    FIELD(LockLever*, coverLockObj);
    FIELD(HingedPart*, coverObj);
    FIELD(an94FiringDevice*, firingDeviceObj);
    PART(an94Slide*, slideObj, "boltCarrier");  // bolt carrier
    FIELD(RotatingBolt*, boltObj);
    FIELD(an94Pusher*, pusherObj);
    FIELD(an94CableEnd*, cableEndObj);
    FIELD(HingedPart*, bufferObj);          // with the spring of the hammer
    PART(WorkingPin*, wheelObj, "pulley");  // pulley
    FIELD(an94Hammer*, hammerObj);
    FIELD(an94Trigger*, triggerObj);
    PART(FireSelector*, searPlateObj, "selector");  // fire selector
    FIELD(SlidingSwitch*, safetyObj);
    FIELD(an94BulletEmmiter*, nextCartridgeObj);  // on its way to the feed position,
    FIELD(float, nearlyShut, 0.15f, kShare);      // as a share of the carrier's travel

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
