// The game of the G36 rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/carrier_group.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/action/swing_handle.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/g36/parts.h"

class g36GameCtrl : public GameController {
public:
    // The pins fit all of these. The stock keeps those that are out.
    enum Hole { rear, front, inHandguard, store1, store2, store3, store4 };

    PART(WorkingPin*, PinObj1, "rearPin");
    PART(WorkingPin*, PinObj2, "frontPin");
    PART(WorkingPin*, PinObj3, "handguardPin");
    PART(SideFoldingStock*, buttstockObj, "stock");
    FIELD(LatchedPart*, handguardObj);
    PART(LatchedPart*, gripObj, "lower");  // with the trigger group
    FIELD(BoxMagazine*, magazineObj);
    PART(HungHousing*, magHousingObj, "magazineHousing");
    FIELD(GasRod*, opRodObj);
    PART(GasPiston*, pistonObj, "gasPiston");
    PART(g36Recoil*, recoilObj, "recoilSpring");
    PART(ThrownCarrier*, slideObj, "boltCarrier");  // bolt carrier
    PART(SwingHandle*, handlerObj, "chargingHandle");
    FIELD(RotatingBolt*, boltObj);
    PART(WorkingPin*, strikerPinObj, "retainingPin");  // retains the firing pin
    PART(CarriedStriker*, strikerObj, "firingPin");
    PART(WorkingPin*, boltPinObj, "camPin");  // cam pin
    FIELD(FireSelector*, selectorObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SearedHammer*, hammerObj);
    PART(SlideStop*, slideStopObj, "boltCatch");
    FIELD(Vec3, stockStop);  // so far the stock gives while the weapon lies on that side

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
