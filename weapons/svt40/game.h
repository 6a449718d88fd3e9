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
    FIELD(SnapOnPart*, scopeObj);
    FIELD(SnapOnPart*, bayonetObj);
    FIELD(WindingPart*, receiverCoverObj);
    FIELD(RailPart*, recoilObj);
    FIELD(LiftedSlide*, slideObj);
    FIELD(RotatingBolt*, boltObj);  // it tilts
    FIELD(SlideStop*, slideStopObj);
    FIELD(BoxMagazine*, magObj);
    FIELD(svt40Flap*, trGrdLockCoverObj);
    FIELD(ReleaseButton*, trGrdLockBtnObj);
    FIELD(HingedPart*, trGrdObj);  // trigger guard with the trigger group
    FIELD(CleaningRod*, ramrodObj);
    FIELD(ReleaseButton*, ramrodBtnObj);
    FIELD(WindingPart*, ringObj);
    FIELD(HingedPart*, coverUpObj);  // of steel, at the front of the handguard
    FIELD(RailPart*, coverWoodObj);
    FIELD(GasRod*, pistonRodObj);
    FIELD(GasRod*, pusherObj);
    FIELD(GasPiston*, pistonObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(FireSelector*, safetyObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(StripperClip*, clip1Obj);
    FIELD(StripperClip*, clip2Obj);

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
