// The game of the FAMAS assault rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/action/roller_bolt.h"
#include "core/mechanisms/action/thrown_carrier.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/burst.h"
#include "core/mechanisms/fire_control/carried_striker.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/mechanisms/takedown/winding_part.h"

// Set to automatic fire, it leaves it to a second selector whether that comes in bursts.
class famasSelector : public FireSelector {
public:
    FIELD(FireSelector*, burstSelector);

    int fireMode() const override { return state == automatic ? burstSelector->state : state; }
};

class famasGameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    PART(FoldingLeg*, bipodL, "leftLeg");
    PART(FoldingLeg*, bipodR, "rightLeg");
    PART(WorkingPin*, pinUpObj, "handlePin");       // of the carrying handle
    PART(WorkingPin*, pinBackObj, "buttPin");       // of the butt
    PART(RailPart*, coverUpObj, "carryingHandle");  // carrying handle
    PART(DrawnStock*, coverBackObj, "butt");
    PART(RailPart*, usmObj, "hammerHousing");  // hammer housing
    PART(TakeDownPin*, usmPinObj, "housingPin");
    PART(ChargingHandle*, recoilObj, "cockingLever");  // cocking lever with the rod of the recoil spring
    FIELD(TakeDownPin*, recoilPinObj);                 // joins it to the slide
    PART(ThrownCarrier*, slideObj, "boltCarrier");
    FIELD(RollerBolt*, boltObj);
    FIELD(TurnedPin*, lockingPieceObj);
    PART(CarriedStriker*, strikerObj, "firingPin");
    FIELD(HookedTrigger*, triggerObj);
    FIELD(famasSelector*, selectorObj);
    PART(FireSelector*, selector3Obj, "burstSelector");  // for bursts
    FIELD(SearedHammer*, hammerObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeSlide();
    void describeHousing();
};
