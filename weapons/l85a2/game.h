// The game of the L85A2 rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/carrier_group.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/action/slot_carrier.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/takedown/turned_part.h"
#include "core/parts/root_detail.h"
#include "weapons/l85a2/parts.h"

class l85a2GameCtrl : public GameController {
public:
    FIELD(RootDetail*, receiverObj);
    FIELD(RailSight*, susatObj);
    FIELD(BoxMagazine*, magObj);
    FIELD(TakeDownPin*, pinCObj);  // at the front of the housing
    FIELD(l85a2Pin*, pinRObj);
    FIELD(l85a2Lower*, lowerObj);  // the trigger housing
    FIELD(l85a2GasTubeCover*, gasTubeCoverObj);
    FIELD(TurnedPart*, gasPusherObj);
    FIELD(l85a2GasPiston*, gasPistonObj);
    FIELD(l85a2GasPort*, gasPortObj);
    FIELD(LatchedPart*, recoilObj);
    FIELD(SlotCarrier*, slideObj);
    FIELD(BoltHandle*, handlerObj);
    FIELD(RotatingBolt*, boltObj);
    FIELD(WorkingPin*, strikerPinObj);  // retains the firing pin
    FIELD(CarriedStriker*, strikerObj);
    FIELD(WorkingPin*, boltPinObj);  // cam pin
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SlidingSwitch*, safetyObj);  // a cross bolt
    FIELD(FireSelector*, selectorObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(SlideStop*, slideStopObj);

protected:
    void describe() override;

private:
    CarrierGroup carrierGroup() const { return {slideObj, boltObj, boltPinObj, strikerObj, strikerPinObj}; }
    void describeSteps();
    void describeTouch();
};
