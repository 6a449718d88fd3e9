// The game of the G36 rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/carrier_group.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/action/swing_handle.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/parts/root_detail.h"
#include "weapons/g36/parts.h"

class g36GameCtrl : public GameController {
public:
    // The pins fit all of these. The stock keeps those that are out.
    enum Hole { rear, front, inHandguard, store1, store2, store3, store4 };

    FIELD(RootDetail*, G36Root);
    FIELD(WorkingPin*, PinObj1);
    FIELD(WorkingPin*, PinObj2);
    FIELD(WorkingPin*, PinObj3);
    FIELD(SideFoldingStock*, buttstockObj);
    FIELD(LatchedPart*, handguardObj);
    FIELD(LatchedPart*, gripObj);  // with the trigger group
    FIELD(BoxMagazine*, magazineObj);
    FIELD(HungHousing*, magHousingObj);
    FIELD(GasRod*, opRodObj);
    FIELD(GasPiston*, pistonObj);
    FIELD(g36Recoil*, recoilObj);
    FIELD(ThrownCarrier*, slideObj);  // bolt carrier
    FIELD(SwingHandle*, handlerObj);
    FIELD(RotatingBolt*, boltObj);
    FIELD(WorkingPin*, strikerPinObj);  // retains the firing pin
    FIELD(CarriedStriker*, strikerObj);
    FIELD(WorkingPin*, boltPinObj);  // cam pin
    FIELD(FireSelector*, selectorObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(SlideStop*, slideStopObj);

protected:
    void describe() override;

private:
    CarrierGroup carrierGroup() const { return {slideObj, boltObj, boltPinObj, strikerObj, strikerPinObj}; }
    std::array<WorkingPin*, 3> pins() const { return {PinObj1, PinObj2, PinObj3}; }
    // One of the three pins sits there.
    Condition isPinned(Hole hole) const;
    void describeSteps();
    void describeTouch();
    void describeFurniture();
    void describeAction();
};
