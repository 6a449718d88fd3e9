// The slide and what drives it: the recoil spring lies in the grip and pushes it by a lever. The trigger
// guard is its rear stop.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/parts/detail_fixed.h"
#include "core/parts/part_of.h"

class PBGameCtrl;

class pbSlide : public PartOf<PBGameCtrl, Slide> {
public:
    enum Phase { inside, lifting, slidingOff };

    FIELD(Object*, LiftBounds);           // from the rear stop up; its rear comes first
    FIELD(Object*, OffBounds);            // from there forward over the barrel
    FIELD(Object*, OnPusherDetachPoint);  // here it waits while the lever is half out
    FIELD(Object*, OnSafetyPoint);        // so far it can be drawn back with the safety on
    FIELD(DetailController*, strikerObj);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    void Fire() override;
    bool isSprung() const override;
    bool canOperateSafety() const { return isWorking() && isOnFirePosition(); }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
    void endRecoil() override;

private:
    // Nothing keeps it from being lifted behind its rear stop.
    bool canLift() const;
};

// The lever between the recoil spring and the slide. While a finger holds it, it lifts itself off its pin;
// then it is drawn down out of the slide. Let go on the way it goes back.
class pbSlidePusher : public PartOf<PBGameCtrl, DetailDetachable> {
public:
    enum Phase { seated, halfOut };

    FIELD(Object*, AttachedBounds);     // on its pin, and off it
    FIELD(Object*, PreAttachedBounds);  // from there out of the slide
    FIELD(Object*, tipPoint);           // its own end,
    FIELD(Object*, LookToPoint);        // which follows this point of the slide
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// The recoil spring on its rod. It comes out of the foot of the loose grip.
class pbRecoil : public PartOf<PBGameCtrl, RailPart> {
public:
    FIELD(DetailController*, plungerObj);  // the lever presses it down as the slide goes back

protected:
    void afterOnUpdate() override;
};

// It turns from `toAngle`, closed, down to `fromAngle`, and rests open a little short of that.
class pbTriggerGuard : public PartOf<PBGameCtrl, DetailFixed> {
public:
    enum State { closed, opened };

    FIELD(Vec3, openedAngle);
    FIELD(const Clip*, soundOpen);
    FIELD(const Clip*, soundClose);

    bool isOpen() const { return state == opened; }

protected:
    void describe(Legs& legs) override;
    void afterOnAllDetach() override;
};
