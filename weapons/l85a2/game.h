// The game of the L85A2 rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/carrier_group.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/action/slot_carrier.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/takedown/turned_part.h"
#include "weapons/l85a2/parts.h"

class l85a2GameCtrl : public GameController {
public:
    PART(RailSight*, susatObj, "opticalSight");
    PART(BoxMagazine*, magObj, "magazine");
    PART(TakeDownPin*, pinCObj, "frontPin");  // at the front of the housing
    PART(l85a2Pin*, pinRObj, "rearPin");
    FIELD(l85a2Lower*, lowerObj);  // the trigger housing
    FIELD(l85a2GasTubeCover*, gasTubeCoverObj);
    FIELD(TurnedPart*, gasPusherObj);
    FIELD(l85a2GasPiston*, gasPistonObj);
    FIELD(l85a2GasPort*, gasPortObj);
    PART(LatchedPart*, recoilObj, "recoilSpring");
    PART(SlotCarrier*, slideObj, "boltCarrier");
    PART(BoltHandle*, handlerObj, "chargingHandle");
    FIELD(RotatingBolt*, boltObj);
    PART(WorkingPin*, strikerPinObj, "retainingPin");  // retains the firing pin
    PART(CarriedStriker*, strikerObj, "firingPin");
    PART(WorkingPin*, boltPinObj, "camPin");  // cam pin
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SlidingSwitch*, safetyObj);  // a cross bolt
    FIELD(FireSelector*, selectorObj);
    PART(SlideStop*, slideStopObj, "boltCatch");

protected:
    void describe() override;

private:
    CarrierGroup carrierGroup() const { return {slideObj, boltObj, boltPinObj, strikerObj, strikerPinObj}; }
    void describeSteps();
    void describeTouch();
};
