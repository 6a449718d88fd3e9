// The game of the Mauser C96.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/recoiling_barrel.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/feeding/stripper_clip.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "core/mechanisms/takedown/rail_part.h"

// On safe it lifts the hammer off the firing pin. Between its ends it only locks the trigger.
class c96Safety : public Selector {
public:
    enum State { fire, middle, safe };

    FIELD(Vec3, middleAngle);
    FIELD(Vec3, liftedAngle);  // of the hammer

protected:
    void describe(Legs& legs) override {
        restAt(legs,
               {{fire, "fire", &fromAngle}, {middle, "middle", &middleAngle}, {safe, "safe", &toAngle}});
    }
};

class c96GameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(LatchedPart*, gripObj);  // with the trigger, and the well of the magazine
    FIELD(ReleaseButton*, gripLockObj);
    FIELD(RecoilingBarrel*, barrelObj);
    FIELD(RailPart*, lockFrameObj);  // carries the hammer
    FIELD(LockingBlock*, lockingBlockObj);
    FIELD(LiftedSlide*, boltObj);
    FIELD(SlideStop*, slideStopObj);
    FIELD(WorkingPin*, boltKeyObj);  // keeps the recoil spring in the bolt
    FIELD(RailPart*, recoilSpringObj);
    FIELD(WindingPart*, firingPinObj);
    FIELD(DoubleActionHammer*, hammerObj);
    FIELD(DoubleActionTrigger*, triggerObj);
    FIELD(c96Safety*, safetyObj);
    PART(StripperClip*, clipObj, "stripperClip");

protected:
    void describe() override;

private:
    void describeGrip();
    void describeBolt();
    void describeFireControl();
    void describeSteps();
};
