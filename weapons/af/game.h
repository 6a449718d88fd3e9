// The game of the Fedorov Avtomat: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/action/covered_slide.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/feeding/stripper_clip.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/fire_control/safety_lever.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/screwed_part.h"
#include "core/mechanisms/takedown/winding_part.h"
#include "weapons/af/barrel.h"

class afGameCtrl : public GameController {
public:
    FIELD(BoxMagazine*, magObj);
    FIELD(CleaningRod*, ramrodObj);
    FIELD(WindingPart*, ringFrontObj);
    FIELD(WindingPart*, ringBackObj);
    FIELD(ScrewedPart*, screwObj);
    FIELD(HingedPart*, triggerCoverObj);  // with the trigger guard
    FIELD(RailPart*, woodObj);
    FIELD(RailPart*, barrelCoverObj);
    FIELD(LockLever*, coverLockObj);
    FIELD(DrawnStock*, coverObj);
    FIELD(DrawnSpring*, recoilObj);
    FIELD(CoveredSlide*, slideObj);
    FIELD(afBarrel*, barrelObj);
    FIELD(WindingPart*, slideLocksCoverObj);
    FIELD(LockingFlap*, slideLockRObj);
    FIELD(LockingFlap*, slideLockLObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SafetyLever*, safetyObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(SlideStop*, slideStopObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(StripperClip*, clip1Obj);
    FIELD(StripperClip*, clip2Obj);

protected:
    void describe() override;

private:
    void describeAction();
    void describeFurniture();
    void describeSteps();
    void describeTouch();
};
