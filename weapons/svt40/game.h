// The game of the Tokarev SVT-40: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/feeding/stripper_clip.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/winding_part.h"

// Covers the catch of the trigger group. Every game begins with it shut.
class svt40Flap : public LockLever {
protected:
    void afterOnAllDetach() override { beginOn(locked); }
};

class svt40GameCtrl : public GameController {
public:
    PART(SnapOnPart*, scopeObj, "opticalSight");
    FIELD(SnapOnPart*, bayonetObj);
    PART(WindingPart*, receiverCoverObj, "cover");
    PART(RailPart*, recoilObj, "recoilSpring");
    PART(LiftedSlide*, slideObj, "boltCarrier");
    FIELD(RotatingBolt*, boltObj);  // it tilts
    PART(SlideStop*, slideStopObj, "boltCatch");
    PART(BoxMagazine*, magObj, "magazine");
    PART(svt40Flap*, trGrdLockCoverObj, "groupFlap");
    PART(ReleaseButton*, trGrdLockBtnObj, "groupButton");
    PART(HingedPart*, trGrdObj, "triggerGroup");  // trigger guard with the trigger group
    PART(CleaningRod*, ramrodObj, "cleaningRod");
    PART(ReleaseButton*, ramrodBtnObj, "rodCatch");
    FIELD(WindingPart*, ringObj);
    PART(HingedPart*, coverUpObj, "steelCover");  // of steel, at the front of the handguard
    PART(RailPart*, coverWoodObj, "woodCover");
    FIELD(GasRod*, pistonRodObj);
    FIELD(GasRod*, pusherObj);
    PART(GasPiston*, pistonObj, "gasPiston");
    FIELD(SearedHammer*, hammerObj);
    FIELD(FireSelector*, safetyObj);
    FIELD(HookedTrigger*, triggerObj);
    PART(StripperClip*, clip1Obj, "stripperClip");
    PART(StripperClip*, clip2Obj, "stripperClip2");

protected:
    void describe() override;

private:
    void describeAction();
    void describeTriggerGroup();
    void describeHandguard();
    void describeGasSystem();
    void describeSteps();
    void describeTouch();
};
