// The game of the P90: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/charging_handle.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/pull_sear.h"
#include "core/parts/root_detail.h"
#include "weapons/p90/parts.h"

class p90GameCtrl : public GameController {
public:
    FIELD(RootDetail*, p90RootRight);
    FIELD(BoxMagazine*, magObj);
    FIELD(ReleaseButton*, receiverLockObj);
    FIELD(LatchedPart*, receiverObj);
    FIELD(p90Slide*, slideObj);
    FIELD(LatchedPart*, stockPlateObj);
    FIELD(LatchedPart*, usmObj);  // the hammer group
    FIELD(ChargingHandle*, handleObj);
    FIELD(PulledHammer*, hammerObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(LimitedTrigger*, triggerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(p90DustCover*, dustCoverObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
