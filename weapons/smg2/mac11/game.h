// The game of the MAC-11 submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/parts/root_detail.h"
#include "weapons/smg2/mac11/bolt.h"
#include "weapons/smg2/mac11/stock.h"

using mac11StockLock = ReleaseButton;
using mac11StockEnd = FoldingStock;
using mac11Mag = BoxMagazine;
using mac11MagLock = MagazineCatch;
using mac11MagBullets = CartridgeSet;
using mac11Silencer = MuzzleDevice;
using mac11PinLock = WorkingPin;  // the core of the pin
using mac11Pin = WorkingPin;
using mac11Upper = HingedPart;
using mac11ChargeHandle = BoltHandle;
using mac11Trigger = OpenBoltTrigger;
using mac11Safety = SlidingSwitch;
using mac11Selector = FireSelector;
using mac11BulletEmmiter = FeedingEmmiter;

// Names the parts by pointer, the stock and the bolt with classes of this weapon and the rest
// mostly with shared mechanisms. An alias adds no type of its own, so nothing but the field's name
// tells two parts with the same mechanism apart.
class mac11GameCtrl : public GameController {
public:
    FIELD(RootDetail*, receiverObj);
    // Its isLocked() is true both pushed in and drawn out. Whoever needs to know which of the two
    // it is must ask for the phase; sliding and comingOff count as not locked.
    FIELD(mac11Stock*, stockObj);
    FIELD(mac11StockLock*, stockLockObj);
    FIELD(mac11StockEnd*, stockEndObj);
    FIELD(mac11Mag*, magObj);
    FIELD(mac11MagLock*, magLockObj);
    FIELD(mac11Silencer*, silencerObj);
    // The core and the pin around it are both a WorkingPin, so the two pointers can be swapped
    // without an error from the compiler.
    FIELD(mac11PinLock*, pinLockObj);
    FIELD(mac11Pin*, pinObj);
    FIELD(mac11Upper*, upperObj);
    FIELD(mac11Bolt*, boltObj);
    FIELD(mac11ChargeHandle*, chargeHandleObj);
    FIELD(mac11Trigger*, triggerObj);
    FIELD(mac11Safety*, safetyObj);
    FIELD(mac11Selector*, selectorObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(mac11BulletEmmiter*, BulletEmmiterObj);
    FIELD(Extractor*, extractorObj);
    // A plain Object, as silencerCoverObj and gripObj are: it offers no phase to build a condition
    // on.
    FIELD(Object*, barrelObj);
    FIELD(Object*, silencerCoverObj);
    FIELD(Object*, gripObj);

    // Reached through the base class too, since it overrides a virtual method.
    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeLooks();
};
