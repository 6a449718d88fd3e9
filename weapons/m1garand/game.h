// The game of the M1 Garand rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/screwed_part.h"
#include "core/mechanisms/takedown/winding_part.h"
#include "weapons/m1garand/parts.h"

class M1GarandGameCtrl : public GameController {
public:
    PART(HingedPart*, lowerObj, "stock");  // stock
    FIELD(m1garandGuard*, triggerGuardObj);
    FIELD(LatchedPart*, triggerHousingObj);
    PART(ScrewedPart*, gazTubeScrewObj, "gasScrew");
    PART(ScrewedPart*, gazTubeLockObj, "gasLock");
    PART(RailPart*, gazTubeObj, "gasCylinder");  // gas cylinder
    FIELD(m1garandRod*, operatingRodObj);
    FIELD(m1garandBolt*, boltObj);
    FIELD(WindingPart*, recoilGuideObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SafetyLever*, safetyObj);
    FIELD(m1garandFollower*, followerObj);
    FIELD(m1garandRider*, followerArmObj);
    PART(WorkingPin*, followerArmPinObj, "armPin");
    PART(m1garandRider*, operatingRodCatchObj, "rodCatch");
    FIELD(RailPart*, bulletGuideObj);
    FIELD(m1garandClip*, ammoClipObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeAction();
    void describeOrder();
};
