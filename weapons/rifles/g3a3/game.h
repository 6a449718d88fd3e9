// The game of the G3A3 rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/action/roller_bolt.h"
#include "core/mechanisms/action/swing_handle.h"
#include "core/mechanisms/action/thrown_carrier.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/carried_striker.h"
#include "core/mechanisms/fire_control/pull_sear.h"
#include "core/mechanisms/followers/followers.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/parts/root_detail.h"

using g3a3Pin12 = WorkingPin;  // of the handguard and the grip
using g3a3Pin34 = WorkingPin;  // of the stock
using g3a3Handguard = HingedPart;
using g3a3Mag = BoxMagazine;
using g3a3MagLock = MagazineCatch;
using g3a3MagBullets = CartridgeSet;
using g3a3Stock = DrawnStock;   // with the recoil spring
using g3a3Lower = HungHousing;  // grip with the trigger group
using g3a3SlidePusher = ChargingHandle;
using g3a3SlidePusherLever = SwingHandle;  // stands out while the handle is in use
using g3a3Slide = ThrownCarrier;
using g3a3Bolt = RollerBolt;
using g3a3LockingPiece = RailPart;
using g3a3Striker = CarriedStriker;
using g3a3Ejector = MovesWith;
using g3a3BulletEmmiter = FeedingEmmiter;
using g3a3Selector = FireSelector;
using g3a3Trigger = LimitedTrigger;
using g3a3Hammer = PulledHammer;
using g3a3Sear = PullSear;
using g3a3SearAuto = AutomaticSear;

class g3a3GameCtrl : public GameController {
public:
    enum Hole { inHandguard, inGrip };
    enum StockHole {
        lower,
        upper,
        frontStore,
        rearStore
    };  // the last two keep the pins of a stock that is off

    FIELD(RootDetail*, g3a3Receiver);
    FIELD(g3a3Pin12*, pin1Obj);
    FIELD(g3a3Pin12*, pin2Obj);
    FIELD(g3a3Pin34*, pin3Obj);
    FIELD(g3a3Pin34*, pin4Obj);
    FIELD(g3a3Handguard*, handguardObj);
    FIELD(g3a3Mag*, magObj);
    FIELD(g3a3MagLock*, magLockObj);
    FIELD(g3a3Stock*, stockObj);
    FIELD(g3a3Lower*, lowerObj);
    FIELD(g3a3SlidePusher*, slidePusherObj);
    FIELD(g3a3SlidePusherLever*, slidePusherLeverObj);
    FIELD(g3a3Slide*, slideObj);  // bolt carrier
    FIELD(g3a3Bolt*, boltObj);
    FIELD(Extractor*, extractorObj);
    FIELD(g3a3LockingPiece*, lockingPieceObj);
    FIELD(g3a3Striker*, strikerObj);
    FIELD(g3a3Hammer*, hammerObj);
    FIELD(g3a3Selector*, selectorObj);
    FIELD(g3a3SearAuto*, searAutoObj);
    FIELD(g3a3Trigger*, triggerObj);
    FIELD(g3a3Sear*, searObj);
    FIELD(g3a3Ejector*, ejectorObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(g3a3BulletEmmiter*, BulletEmmiterObj);
    FIELD(Object*, barrelObj);
    FIELD(Object*, stockInnerObj);
    FIELD(Object*, lowerInnerObj);

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    // One of the two pins sits there.
    Condition isPinned(Hole hole) const { return is(pin1Obj, hole) || is(pin2Obj, hole); }
    static Condition holdsStock(const g3a3Pin34* pin) { return is(pin, {lower, upper}); }
    void describeSteps();
    void describeTouch();
    void describeLooks();
};
