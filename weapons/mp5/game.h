// The game of the MP5 submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/action/roller_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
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

    FIELD(WorkingPin*, PinObj1);
    FIELD(WorkingPin*, PinObj2);
    FIELD(WorkingPin*, PinObj3);
    FIELD(BoxMagazine*, magObj);
    FIELD(mp5HandGuard*, handGuardObj);
    FIELD(HungHousing*, gripObj);  // with the trigger and all that belongs to it
    FIELD(mp5Butt*, buttStockObj);
    FIELD(mp5Stock*, buttStockRootObj);
    FIELD(DrawnSpring*, recoilObj);
    FIELD(ThrownCarrier*, slideObj);  // bolt carrier
    FIELD(ChargingHandle*, chargeTubeObj);
    FIELD(RollerBolt*, boltObj);
    FIELD(RailPart*, lockingPieceObj);
    FIELD(CarriedStriker*, strikerObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(LimitedTrigger*, triggerObj);
    FIELD(PulledHammer*, hammerObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(BulletFired*, BulletFiredObj);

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
