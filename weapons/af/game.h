// The game of the Fedorov Avtomat: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/covered_slide.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/feeding/stripper_clip.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/screwed_part.h"
#include "core/mechanisms/takedown/winding_part.h"
#include "weapons/af/barrel.h"

class afGameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    PART(CleaningRod*, ramrodObj, "cleaningRod");
    PART(WindingPart*, ringFrontObj, "frontRing");
    PART(WindingPart*, ringBackObj, "rearRing");
    PART(ScrewedPart*, screwObj, "guardScrew");
    PART(HingedPart*, triggerCoverObj, "triggerGuard");  // with the trigger guard
    PART(RailPart*, woodObj, "stock");
    FIELD(RailPart*, barrelCoverObj);
    PART(LockLever*, coverLockObj, "coverLever");
    FIELD(DrawnStock*, coverObj);
    PART(DrawnSpring*, recoilObj, "recoilSpring");
    PART(CoveredSlide*, slideObj, "bolt");
    FIELD(afBarrel*, barrelObj);
    PART(WindingPart*, slideLocksCoverObj, "lockCover");
    PART(LockingFlap*, slideLockRObj, "rightLock");
    PART(LockingFlap*, slideLockLObj, "leftLock");
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SafetyLever*, safetyObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(SearedHammer*, hammerObj);
    PART(SlideStop*, slideStopObj, "boltCatch");
    PART(StripperClip*, clip1Obj, "stripperClip");
    PART(StripperClip*, clip2Obj, "stripperClip2");
    FIELD(float, clipInWay, kShare);  // so far open the bolt meets a clip in its guide

protected:
    void describe() override;

private:
    void describeAction();
    void describeFurniture();
    void describeSteps();
    void describeTouch();
};
