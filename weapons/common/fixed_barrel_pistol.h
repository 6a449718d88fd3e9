// What the games of pistols have alike whose barrel stays on the frame, with the recoil spring round it: the
// trigger guard lets the slide go, which leaves forwards over both.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/action/tipping_slide.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/double_action.h"

class FixedBarrelPistol : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(TippingSlide*, slideObj);
    FIELD(SlideStop*, slideStopObj);
    FIELD(DetailDetachable*, recoilObj);
    PART(TriggerGuard*, triggerGuardObj, "guard");
    FIELD(FireSelector*, safetyObj);  // on the slide; it lets a cocked hammer down
    FIELD(DoubleActionHammer*, hammerObj);
    FIELD(DoubleActionTrigger*, triggerObj);

protected:
    void describe() override;
    // It lies there safe: the safety is on before it is taken apart, and goes on again when it is together.
    void keepSafe();

private:
    void describeSteps();
};
