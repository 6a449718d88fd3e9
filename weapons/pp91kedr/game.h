// The game of the PP-91 Kedr submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/fire_control/pin_selector.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/touch_point.h"

class pp91kedr_GameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(FoldingStock*, stockObj);
    FIELD(ReleaseButton*, stockButtonObj);
    FIELD(SwungPart*, coverObj);
    PART(TouchPoint*, coverLockObj, "coverCatch");
    PART(HingedPart*, recoilObj, "recoilSpring");  // its front end stays in the bolt while the rear is lifted
    PART(LiftedSlide*, slideObj, "bolt");
    FIELD(PinSelector*, selectorObj);
    PART(HingedPart*, triggerAssemblyObj, "triggerGroup");  // comes out at the top
    FIELD(TouchPoint*, groupHoldObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(HookedTrigger*, triggerObj);
    FIELD(SlideStop*, slideStopObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeAction();
    void describeOrder();
};
