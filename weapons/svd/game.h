// The game of the Dragunov SVD rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/fire_control/pin_selector.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/parts/root_detail.h"
#include "weapons/svd/parts.h"

class svdGameCtrl : public GameController {
public:
    FIELD(RootDetail*, svdRoot);
    FIELD(ClampedSight*, psoObj);
    FIELD(SnapOnPart*, cheekObj);
    FIELD(BoxMagazine*, magazineObj);
    FIELD(LockLever*, coverLockObj);
    FIELD(HingedPart*, coverObj);  // carries the recoil spring
    FIELD(LiftedSlide*, boltCarrierObj);
    FIELD(RotatingBolt*, boltObj);
    FIELD(LockLever*, handGuardFlagObj);  // locks the ring
    FIELD(SlidingSwitch*,
          handGuardLockObj);  // the ring that holds the handguards: on when it has let them go
    FIELD(RailPart*, handGuardRObj);
    FIELD(RailPart*, handGuardLObj);
    FIELD(GasPiston*, pistonObj);
    FIELD(svdRod*, pusherObj);
    FIELD(RailPart*, pusherSpringObj);
    FIELD(PinSelector*, selectorObj);  // the safety, which also holds the trigger group
    FIELD(HingedPart*, usmObj);        // trigger group
    FIELD(SlideStop*, slideStopObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(BulletFired*, BulletFiredObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeAction();
    void describeOrder();
};
