// The game of the Dragunov SVD rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/fire_control/pin_selector.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/svd/parts.h"

class svdGameCtrl : public GameController {
public:
    PART(ClampedSight*, psoObj, "telescope");
    PART(SnapOnPart*, cheekObj, "cheekRest");
    FIELD(BoxMagazine*, magazineObj);
    FIELD(LockLever*, coverLockObj);
    FIELD(HingedPart*, coverObj);  // carries the recoil spring
    FIELD(LiftedSlide*, boltCarrierObj);
    FIELD(RotatingBolt*, boltObj);
    PART(LockLever*, handGuardFlagObj, "guardLever");  // locks the ring
    PART(SlidingSwitch*, handGuardLockObj,
         "guardRing");  // the ring that holds the handguards: on when it has let them go
    PART(RailPart*, handGuardRObj, "rightHandguard");
    PART(RailPart*, handGuardLObj, "leftHandguard");
    PART(GasPiston*, pistonObj, "gasPiston");
    PART(svdRod*, pusherObj, "gasRod");
    PART(RailPart*, pusherSpringObj, "rodSpring");
    PART(PinSelector*, selectorObj, "safety");  // the safety, which also holds the trigger group
    PART(HingedPart*, usmObj, "triggerGroup");  // trigger group
    PART(SlideStop*, slideStopObj, "boltStop");
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeAction();
    void describeOrder();
};
