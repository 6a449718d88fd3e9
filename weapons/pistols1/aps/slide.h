// The slide, and the trigger guard that has to be opened for it to come off.
#pragma once

#include "weapons/pistols1/aps/firing_group.h"
#include "weapons/pistols1/blowback/frame_parts.h"
#include "weapons/pistols1/blowback/slide.h"

class APS_zatvor : public PartOf<APSGameController, BlowbackSlide> {
public:
    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;
    void onUpdate() override;

protected:
    void describe(Legs& legs) override;
    void onLeaveBattery() override;
    void onCloseBattery() override;

private:
    bool fullZamedlitelStrike = false;  // it comes from far enough back to strike the retarder hard
};

// The detent that presses on the guard's hinge, and the end of its spring. The guard moves them.
class APS_skoba_stopor_spring_end : public DetailController {
public:
    APS_skoba_stopor_spring_end() { needs({"moveBoundsObj"}); }

    FIELD(Object*, virtualSpringEnd);  // of the detent

    bool isMovedByGame() const override { return false; }
    void onUpdate() override;
};

class APS_skoba_stopor : public DetailController {
public:
    FIELD(Object*, lookToObj);  // of the guard
    FIELD(APS_skoba_stopor_spring_end*, realSpringEndObj);

    bool isMovedByGame() const override { return false; }
    void onUpdate() override;
};

// It opens only under a cocked hammer. The trigger hangs in it: with the guard open it does nothing.
class APS_skoba : public BlowbackGuard {
public:
    FIELD(Vec3, blockedCloseAngle);  // as far as it goes under a hammer that is down
    FIELD(APS_skoba_stopor*, stoporObj);
    FIELD(APS_spusk*, objSpusk);

    void onUpdate() override;
    // Let it hang a little, as far as the hammer does not matter.
    void PreOpenForTrubka();

protected:
    void describe(Legs& legs) override;

private:
    Vec3 farthestAngle{0};
};
