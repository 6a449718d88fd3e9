// The game of the FG 42 rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/bolt_handle.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/furniture/folding_sight.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/mechanisms/takedown/winding_part.h"
#include "weapons/fg42/parts.h"

// The quoted names are those used in the finger's commands and in refusals such as "stock must be
// off", so renaming a part here reaches the tests as well.
class fg42GameCtrl : public GameController {
public:
    PART(FoldingSight*, objSightsRear, "rearSight");
    PART(FoldingSight*, objSightsFront, "frontSight");
    PART(FoldingLeg*, objBipodL, "leftLeg");
    PART(FoldingLeg*, objBipodR, "rightLeg");
    PART(MuzzleDevice*, objMuzzle, "muzzleBrake");
    PART(BoxMagazine*, objMag, "magazine");
    PART(fg42Bayonet*, objBayonet, "bayonet");
    PART(ReleaseButton*, objStockBtn, "stockButton");
    PART(fg42Stock*, objStock, "stock");
    // Its presence decides how far the slide opens, whether the handle can pass and which way the
    // recoil spring is driven.
    PART(WindingPart*, objBuffer, "buffer");
    // It has no step in takedown or assembly; while it is on, the rear sight is folded and barred.
    PART(ClampedSight*, objOptics, "telescope");
    PART(fg42Slide*, objSlide, "slide");
    PART(RailPart*, objRecoil, "recoilSpring");
    PART(BoltHandle*, objHandle, "chargingHandle");
    PART(RotatingBolt*, objBolt, "bolt");
    PART(RailPart*, objStriker, "striker");
    PART(WindingPart*, objStrikerLock, "strikerLock");
    PART(RailPart*, objStrikerPusher, "strikerPusher");
    PART(OpenBoltTrigger*, objTrigger, "trigger");
    // The controller bars it while the trigger is held, and reads its mode in force to choose the
    // slide's notch.
    PART(fg42Selector*, objSelector, "selector");

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeAction();
    void describeOrder();
};
