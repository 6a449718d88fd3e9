// The game of the P90: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/pull_sear.h"
#include "core/parts/root_detail.h"
#include "weapons/smg1/p90/parts.h"

using p90Mag = BoxMagazine;
using p90MagBullets = CartridgeSet;
using p90Receiver = LatchedPart;
using p90ReceiverLock = LatchButton;
using p90StockPlate = LatchedPart;
using p90USM = LatchedPart;  // the hammer group
using p90Handle = ChargingHandle;
using p90Selector = FireSelector;
using p90Trigger = LimitedTrigger;
using p90Hammer = PulledHammer;
using p90Sear = PullSear;
using p90AutoSear = AutomaticSear;
using p90BulletEmmiter = FeedingEmmiter;

// Holds raw pointers to the parts that the rules of this game join together. The aliases above are
// other names for shared mechanisms, not new types, so the compiler does not keep parts with the
// same mechanism apart.
class p90GameCtrl : public GameController {
public:
    FIELD(RootDetail*, p90RootRight);
    FIELD(p90Mag*, magObj);
    FIELD(p90ReceiverLock*, receiverLockObj);
    // A LatchedPart, just as stockPlateObj and usmObj are: a mix-up between these three still
    // compiles and shows only when the game is played.
    FIELD(p90Receiver*, receiverObj);
    FIELD(p90Slide*, slideObj);
    FIELD(p90StockPlate*, stockPlateObj);
    FIELD(p90USM*, usmObj);
    FIELD(p90Handle*, handleObj);
    FIELD(p90AutoSear*, autoSearObj);
    FIELD(p90Hammer*, hammerObj);
    FIELD(p90Selector*, selectorObj);
    FIELD(p90Trigger*, triggerObj);
    FIELD(p90Sear*, searObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(p90BulletEmmiter*, BulletEmmiterObj);
    FIELD(p90DustCover*, dustCoverObj);
    FIELD(Extractor*, extractorObj);
    FIELD(MagazineCatch*, magLockObj);
    FIELD(StruckPin*, strikerObj);
    // Known only as an Object, like magRampObj, so no phase or state of a mechanism can be asked
    // of it through this pointer.
    FIELD(Object*, barrelObj);
    FIELD(Object*, magRampObj);

    // Virtual in GameController, so a caller that holds only the base pointer still starts the
    // game here.
    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeLooks();
};
