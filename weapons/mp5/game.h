// The game of the MP5 submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/action/roller_bolt.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/carried_striker.h"
#include "core/mechanisms/fire_control/pull_sear.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/mp5/furniture.h"

class mp5GameCtrl : public GameController {
public:
    // The holes of the three pins, which fit all of them.
    enum Hole { inStock, inGrip, inHandGuard };

    PART(WorkingPin*, PinObj1, "stockPin");
    PART(WorkingPin*, PinObj2, "gripPin");
    PART(WorkingPin*, PinObj3, "handguardPin");
    PART(BoxMagazine*, magObj, "magazine");
    PART(mp5HandGuard*, handGuardObj, "handguard");
    FIELD(HungHousing*, gripObj);  // with the trigger and all that belongs to it
    PART(mp5Butt*, buttStockObj, "butt");
    PART(mp5Stock*, buttStockRootObj, "stock");
    PART(DrawnSpring*, recoilObj, "recoilSpring");
    PART(ThrownCarrier*, slideObj, "boltCarrier");  // bolt carrier
    PART(ChargingHandle*, chargeTubeObj, "chargingHandle");
    FIELD(RollerBolt*, boltObj);
    FIELD(RailPart*, lockingPieceObj);
    PART(CarriedStriker*, strikerObj, "firingPin");
    FIELD(FireSelector*, selectorObj);
    FIELD(LimitedTrigger*, triggerObj);
    FIELD(PulledHammer*, hammerObj);

protected:
    void describe() override;

private:
    // One of the pins sits there.
    Condition isPinned(Hole hole) const {
        return is(PinObj1, hole) || is(PinObj2, hole) || is(PinObj3, hole);
    }
    void describeSteps();
    void describeTouch();
};
