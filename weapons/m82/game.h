// The game of the Barrett M82A1: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/recoiling_barrel.h"
#include "core/mechanisms/action/swing_handle.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/striker_trigger.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/mechanisms/takedown/winding_part.h"
#include "weapons/m82/bolt.h"

// The parts must be set before describe() runs, as it calls methods on them. Its rules take the
// upper off before the carrier, and the carrier before the recoil spring.
class m82GameCtrl : public GameController {
public:
    PART(WorkingPin*, pinRearObj, "rearPin");
    PART(WorkingPin*, pinFrontObj, "frontPin");
    PART(BoxMagazine*, magObj, "magazine");
    PART(RailSight*, opticsObj, "opticalSight");
    PART(RailSight*, handBaseObj, "handleBase");  // of the carrying handle
    PART(SwingHandle*, handLeverObj, "carryingHandle");
    // While both this and the bipod are in, the bipod can't be moved. It goes back on only with
    // the bipod in and let go.
    PART(RailPart*, bipodLockObj, "bipodPin");
    PART(RailPart*, bipodRootObj, "bipod");
    PART(FoldingLeg*, bipodLegR, "rightLeg");
    PART(FoldingLeg*, bipodLegL, "leftLeg");
    // By hand it opens only with both pins off, the chamber empty and the carrier off or drawn
    // back past 0.3 of its travel. A carrier that is lifted there hands its hold over to it.
    FIELD(HingedReceiver*, upperObj);
    FIELD(RecoilingBarrel*, barrelObj);
    PART(LiftedSlide*, slideObj, "boltCarrier");  // bolt carrier
    PART(WindingPart*, recoilObj, "recoilSpring");
    FIELD(Striker*, strikerObj);
    FIELD(SearTrigger*, triggerObj);
    FIELD(SafetyLever*, safetyObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeAction();
    void describeOrder();
    void describeUpper();
};
