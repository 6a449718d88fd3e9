// The game of the PKM machine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/feed_cover.h"
#include "core/mechanisms/furniture/barrel_handle.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/falling_insert.h"
#include "core/mechanisms/takedown/turned_part.h"
#include "core/mechanisms/takedown/winding_part.h"
#include "weapons/pkm/action.h"

// A latch, open when the weapon is taken apart.
class pkmLatch : public SlidingSwitch {
public:
    enum State { shut, open };

protected:
    void afterOnAllDetach() override { beginOn(open, 1); }
};

// It sets how strongly a shot drives the bolt carrier: in the middle as it is meant to.
class pkmGasKey : public Selector {
public:
    enum State { strongly, normally, weakly };

    FIELD(Vec3, middleAngle);
    FIELD(std::vector<float>, drives, kShare);

    float drive() const { return drives[static_cast<size_t>(state)]; }
    void check(const Complaint& report) override;

protected:
    void describe(Legs& legs) override {
        restAt(legs, {{strongly, "strongly", &fromAngle},
                      {normally, "normally", &middleAngle},
                      {weakly, "weakly", &toAngle}});
    }
    void afterOnAllAttach() override { beginOn(normally); }
};

// The cleaning rod: it is turned out of its catch before it comes out.
class pkmRamrod : public TurnedPart {
public:
    bool isStowed() const override { return true; }
};

// The lid in the butt plate, behind which the cleaning kit lies.
class pkmShoulder : public Selector {
public:
    enum State { shut, open };

protected:
    void describe(Legs& legs) override {
        restAt(legs, {{shut, "shut", &fromAngle}, {open, "open", &toAngle}});
    }
    void afterOnAllDetach() override { beginOn(open, 1); }
};

class pkmGameCtrl : public GameController {
public:
    FIELD(MuzzleDevice*, flashHiderObj);
    FIELD(MuzzleDevice*, brushObj);  // held, it screws itself off as that does
    PART(pkmShoulder*, shoulderObj, "lid");
    PART(CleaningKit*, caseObj, "cleaningKit");
    PART(Bipod*, bipodHeadObj, "bipod");
    PART(BipodLeg*, legLObj, "leftLeg");
    PART(BipodLeg*, legRObj, "rightLeg");
    PART(pkmLatch*, ramrodLockObj, "ramrodLatch");
    FIELD(pkmRamrod*, ramrodObj);
    PART(FallingInsert*, ramrod2Obj, "ramrodRear");
    PART(FallingInsert*, ramrod3Obj, "ramrodFront");
    FIELD(pkmGasKey*, gasKeyObj);
    FIELD(SafetyLever*, safetyObj);
    PART(pkmBoxMag*, boxMagObj, "box");
    FIELD(pkmCover*, coverObj);
    FIELD(FeedTray*, feedTrayObj);
    FIELD(pkmLatch*, barrelLockObj);
    FIELD(LatchedPart*, barrelObj);
    FIELD(BarrelHandle*, carryingHandleObj);
    PART(WindingPart*, recoilObj, "recoilSpring");
    PART(pkmSlide*, slideObj, "boltCarrier");
    FIELD(pkmBolt*, boltObj);
    PART(pkmCockingSlide*, cockingSlideObj, "chargingHandle");
    FIELD(OpenBoltTrigger*, triggerObj);
    PART(pkmBulletInserter*, BulletInserterObj, "loadedCartridge");
    FIELD(pkmBelt*, beltObj);
    FIELD(float, blockedBySafety, kShare);  // so far the handle, and the carrier, can be drawn on safe

protected:
    void describe() override;

private:
    Condition isCarrierForward() const;
    void describeSteps();
    void describeTouch();
    void describeOrder();
    void describeAction();
};
