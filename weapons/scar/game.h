// The game of the SCAR-L rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/carrier_group.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/action/slot_carrier.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/furniture/sliding_stock.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/mechanisms/takedown/turned_part.h"
#include "weapons/scar/parts.h"

// It can't be put on safe while the hammer is down.
class scarSelector : public FireSelector {
public:
    // The selector is stopped at this angle for as long as the hammer is free.
    FIELD(Vec3, blockedByHammerAngle);
};

class ScarGameCtrl : public GameController {
public:
    // Opens without leaving the rifle, and has to be open before the lower receiver can tip.
    PART(TakeDownPin*, pinObj, "takeDownPin");
    PART(BoxMagazine*, magObj, "magazine");
    PART(MagazineCatch*, magLockObj, "magazineCatch");
    FIELD(scarLower*, lowerObj);
    // Backs the carrier and covers the spring, so both depend on whether it is on.
    FIELD(LatchedPart*, stockRootObj);
    PART(SideFoldingStock*, stockBodyObj, "stock");
    PART(scarStockCheek*, stockCheekObj, "cheekRest");
    PART(SlidingStock*, stockTailObj, "butt");
    // Drives slideObj while it is in, and must be off before the handle goes on.
    PART(scarRecoil*, recoilObj, "recoilSpring");
    PART(SlotCarrier*, slideObj, "boltCarrier");
    PART(scarSlideHandler*, slideHandlerObj, "chargingHandle");
    FIELD(RotatingBolt*, boltObj);
    PART(CarriedStriker*, strikerObj, "firingPin");
    PART(WorkingPin*, strikerPinObj, "retainingPin");  // retains the firing pin
    PART(WorkingPin*, boltPinObj, "camPin");           // cam pin
    PART(TurnedPart*, gasKeyObj, "regulator");         // gas regulator
    PART(scarPiston*, pistonObj, "gasPiston");
    FIELD(SearedHammer*, hammerObj);
    FIELD(scarSelector*, selectorObj);
    FIELD(HookedTrigger*, triggerObj);
    // Gone with the lower receiver, it no longer holds the carrier back.
    PART(SlideStop*, slideStopObj, "boltCatch");

protected:
    void describe() override;

private:
    // Built afresh from the current pointers at each call, so nothing has to be kept in step. The
    // order of the arguments matters: boltPinObj and strikerPinObj have the same type, and
    // swapping them would still compile.
    CarrierGroup carrierGroup() const { return {slideObj, boltObj, boltPinObj, strikerObj, strikerPinObj}; }
    void describeSteps();
    void describeTouch();
};
