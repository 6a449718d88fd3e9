// The game of the G3A3 rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/action/roller_bolt.h"
#include "core/mechanisms/action/swing_handle.h"
#include "core/mechanisms/action/thrown_carrier.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/carried_striker.h"
#include "core/mechanisms/fire_control/pull_sear.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/rail_part.h"

class g3a3GameCtrl : public GameController {
public:
    enum Hole { inHandguard, inGrip };
    enum StockHole {
        lower,
        upper,
        frontStore,
        rearStore
    };  // the last two keep the pins of a stock that is off

    PART(WorkingPin*, pin1Obj, "handguardPin");
    PART(WorkingPin*, pin2Obj, "gripPin");
    PART(WorkingPin*, pin3Obj, "lowerStockPin");
    PART(WorkingPin*, pin4Obj, "upperStockPin");
    FIELD(HingedPart*, handguardObj);
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(DrawnStock*, stockObj);          // with the recoil spring
    PART(HungHousing*, lowerObj, "grip");  // grip with the trigger group
    PART(ChargingHandle*, slidePusherObj, "chargingHandle");
    PART(SwingHandle*, slidePusherLeverObj, "chargingLever");  // stands out while the handle is in use
    PART(ThrownCarrier*, slideObj, "boltCarrier");             // bolt carrier
    FIELD(RollerBolt*, boltObj);
    FIELD(RailPart*, lockingPieceObj);
    PART(CarriedStriker*, strikerObj, "firingPin");
    FIELD(PulledHammer*, hammerObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(LimitedTrigger*, triggerObj);

protected:
    void describe() override;

private:
    // One of the two pins sits there.
    Condition isPinned(Hole hole) const { return is(pin1Obj, hole) || is(pin2Obj, hole); }
    static Condition holdsStock(const WorkingPin* pin) { return is(pin, {lower, upper}); }
    void describeSteps();
    void describeTouch();
};
