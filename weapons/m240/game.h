// The game of the M240B machine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/action/gas_regulator.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/furniture/barrel_handle.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/m240/action.h"

// Keeps the pointers through which the describe methods tie the parts together. BulletFiredObj,
// which those rules and the tests also use, is inherited.
class m240GameCtrl : public GameController {
public:
    // The third argument is the name that test scripts use, as "butt" for buttStockObj. A FIELD
    // goes there by its own name without the ending, as "grip" for gripObj. Look through those
    // scripts when you rename a part.
    PART(RailPart*, buttStockObj, "butt");
    FIELD(WorkingPin*, gripLockObj);
    FIELD(HingedPart*, gripObj);  // the trigger housing
    FIELD(LatchedPart*, barrelObj);
    FIELD(BarrelHandle*, carryingHandleObj);
    PART(m240Slide*, slideObj, "boltCarrier");
    FIELD(RotatingBolt*, boltObj);
    PART(m240Recoil*, recoilObj, "recoilSpring");
    PART(ChargingHandle*, handlerObj, "chargingHandle");
    FIELD(OpenBoltTrigger*, triggerObj);
    FIELD(SlidingSwitch*, safetyObj);
    FIELD(WorkingPin*, boltPinObj);
    FIELD(FeedCover*, coverObj);
    FIELD(WorkingPin*, coverPinObj);
    FIELD(FeedTray*, feedTrayObj);
    FIELD(GasRegulator*, gasRegulatorObj);
    FIELD(RailPart*, gasTubeObj);
    FIELD(Belt*, beltObj);
    PART(RailPart*, heatCoverObj, "heatShield");

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeOrder();
    void describeAction();
};
