// The game of the MP5 submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/action/roller_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/carried_striker.h"
#include "core/mechanisms/fire_control/pull_sear.h"
#include "core/mechanisms/followers/followers.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/parts/root_detail.h"
#include "weapons/smg1/mp5/furniture.h"

using mp5Pin = WorkingPin;
using mp5Mag = BoxMagazine;
using mp5MagLock = MagazineCatch;
using mp5MagBullets = CartridgeSet;
using mp5Grip = HungHousing;  // with the trigger and all that belongs to it
using mp5Slide = ThrownCarrier;
using mp5ChargeTube = ChargingHandle;
using mp5Bolt = RollerBolt;
using mp5LockingPiece = RailPart;
using mp5Striker = CarriedStriker;
using mp5Ejector = MovesWith;
using mp5BulletEmmiter = FeedingEmmiter;
using mp5Selector = FireSelector;
using mp5Trigger = LimitedTrigger;
using mp5Hammer = PulledHammer;
using mp5Sear = PullSear;
using mp5SearAuto = AutomaticSear;

class mp5GameCtrl : public GameController {
public:
    // The holes of the three pins, which fit all of them.
    enum Hole { inStock, inGrip, inHandGuard };

    FIELD(RootDetail*, mp5Root);
    FIELD(mp5Pin*, PinObj1);
    FIELD(mp5Pin*, PinObj2);
    FIELD(mp5Pin*, PinObj3);
    FIELD(mp5Mag*, magObj);
    FIELD(mp5MagLock*, magLockObj);
    FIELD(mp5HandGuard*, handGuardObj);
    FIELD(mp5Grip*, gripObj);
    FIELD(mp5Butt*, buttStockObj);
    FIELD(mp5Stock*, buttStockRootObj);
    FIELD(mp5Recoil*, recoilObj);
    FIELD(mp5Slide*, slideObj);  // bolt carrier
    FIELD(mp5ChargeTube*, chargeTubeObj);
    FIELD(mp5Bolt*, boltObj);
    FIELD(Extractor*, extractorObj);
    FIELD(mp5LockingPiece*, lockingPieceObj);
    FIELD(mp5Striker*, strikerObj);
    FIELD(mp5Selector*, selectorObj);
    FIELD(mp5Ejector*, ejectorObj);
    FIELD(mp5SearAuto*, searAutoObj);
    FIELD(mp5Trigger*, triggerObj);
    FIELD(mp5Hammer*, hammerObj);
    FIELD(mp5Sear*, searObj);
    FIELD(mp5BulletEmmiter*, BulletEmmiterObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(Object*, barrelObj);
    FIELD(Object*, triggerHousingObj);
    FIELD(Object*, buttStockCoverObj);

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    // One of the pins sits there.
    Condition isPinned(Hole hole) const {
        return is(PinObj1, hole) || is(PinObj2, hole) || is(PinObj3, hole);
    }
    void describeSteps();
    void describeTouch();
    void describeLooks();
};
