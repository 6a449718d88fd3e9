// The game of the Nambu Type 14.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/recoiling_barrel.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/safety_lever.h"
#include "core/mechanisms/fire_control/striker_trigger.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/mechanisms/takedown/winding_part.h"

// The magazine catch. With the magazine out it frees the trigger guard, and hands the finger over to it.
class nambu14Catch : public MagazineCatch, public HoldOnOther {
public:
    FIELD(LatchedPart*, guard);

    Condition freesGuardWhen;

    DetailController* other() const override { return in(guard)() ? guard : nullptr; }

protected:
    void describe(Legs& legs) override;
};

// It stands up between barrel and bolt, and drops as the barrel goes back.
class nambu14LockingBlock : public WindingPart {
public:
    FIELD(Vec3, droppedAngle);
    FIELD(RecoilingBarrel*, barrel);

protected:
    void afterOnStart() override { raisedAngle = fromAngle; }
    void afterOnUpdate() override;

private:
    Vec3 raisedAngle{0};
};

class nambu14GameCtrl : public GameController {
public:
    FIELD(BoxMagazine*, magObj);
    FIELD(nambu14Catch*, magazineCatchObj);
    FIELD(LatchedPart*, guardObj);
    FIELD(RecoilingBarrel*, barrelObj);
    FIELD(nambu14LockingBlock*, lockingBlockObj);
    FIELD(RailPart*, recoilSpringLeftObj);
    FIELD(RailPart*, recoilSpringRightObj);
    FIELD(LiftedSlide*, boltObj);
    FIELD(SlideStop*, slideStopObj);
    FIELD(WorkingPin*, capObj);
    FIELD(RailPart*, strikerGuideObj);
    FIELD(Striker*, strikerObj);
    FIELD(SearTrigger*, triggerObj);
    FIELD(SafetyLever*, safetyObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);

protected:
    void describe() override;

private:
    void describeBarrel();
    void describeBolt();
    void describeFireControl();
    void describeSteps();
};
