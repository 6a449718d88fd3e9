// The game of the Nambu Type 14.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/recoiling_barrel.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/striker_trigger.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/rail_part.h"

// The end of the cocking knob: a hand that rests on it unscrews it, one that draws at it means the bolt.
class nambu14Cap : public WorkingPin {
public:
    FIELD(DetailController*, bolt);

protected:
    void afterOnUpdate() override;
};

// The magazine catch. With the magazine out it frees the trigger guard, and hands the finger over to it.
class nambu14Catch : public MagazineCatch {
public:
    FIELD(LatchedPart*, guard);

    RULE(Condition, freesGuardWhen, toBeSaid);

    DetailController* handsOnTo() const override { return in(guard)() ? guard : nullptr; }
    bool givesToPull() const override { return freesGuardWhen(); }

protected:
    void describe(Legs& legs) override;
};

class nambu14GameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(nambu14Catch*, magazineCatchObj);
    FIELD(LatchedPart*, guardObj);
    FIELD(RecoilingBarrel*, barrelObj);
    FIELD(LockingBlock*, lockingBlockObj);
    FIELD(RailPart*, recoilSpringLeftObj);
    FIELD(RailPart*, recoilSpringRightObj);
    FIELD(LiftedSlide*, boltObj);
    FIELD(SlideStop*, slideStopObj);
    FIELD(nambu14Cap*, capObj);
    FIELD(RailPart*, strikerGuideObj);
    FIELD(Striker*, strikerObj);
    FIELD(SearTrigger*, triggerObj);
    FIELD(SafetyLever*, safetyObj);

protected:
    void describe() override;

private:
    void describeBarrel();
    void describeBolt();
    void describeFireControl();
    void describeSteps();
};
