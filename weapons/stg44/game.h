// The game of the StG 44 assault rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/dust_cover.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/thrown_carrier.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/mechanisms/takedown/rail_part.h"

class stg44GameCtrl : public GameController {
public:
    FIELD(HingedReceiver*, lowerObj);  // grip with the trigger group
    FIELD(BoxMagazine*, magazineObj);
    PART(WorkingPin*, stockLockObj, "stockPin");
    FIELD(DrawnStock*, stockObj);
    PART(DrawnSpring*, springRootObj, "recoilSpring");
    PART(MuzzleDevice*, gasPinObj,
         "gasPlug");  // closes the gas tube: without it a shot only unlocks the bolt
    PART(ThrownCarrier*, slideObj, "boltCarrier");  // bolt carrier
    FIELD(RotatingBolt*, boltObj);                  // it tilts
    FIELD(SafetyLever*, safetyObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SearedHammer*, hammerObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
