// The game of the P90: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/pull_sear.h"
#include "weapons/p90/parts.h"

class p90GameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    PART(ReleaseButton*, receiverLockObj, "receiverButton");
    FIELD(LatchedPart*, receiverObj);
    PART(p90Slide*, slideObj, "bolt");
    PART(LatchedPart*, stockPlateObj, "buttPlate");
    PART(LatchedPart*, usmObj, "hammerGroup");  // the hammer group
    PART(ChargingHandle*, handleObj, "chargingHandle");
    FIELD(PulledHammer*, hammerObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(LimitedTrigger*, triggerObj);
    FIELD(p90DustCover*, dustCoverObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
