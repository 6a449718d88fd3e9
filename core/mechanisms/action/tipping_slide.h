// The slide of a pistol with a fixed barrel: at its rear stop it tips up at the rear and leaves forwards over
// the barrel. The trigger guard is that stop, and lets it go when it is open.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/parts/detail_fixed.h"

class TippingSlide : public Slide {
public:
    enum Phase { inside, tipping, slidingOff };

    FIELD(Object*, LiftBounds);              // from the rear stop up: it tips from `fromAngle` to `toAngle`
    FIELD(Object*, OffBounds);               // from there forward over the barrel
    FIELD(float, safetyStop, 1.0f, kShare);  // so far it opens with the safety on, as a share of its travel
    FIELD(float, thrownOffSpeed, 0.0f, kFrom0);  // by the recoil spring, if that is strong enough
    FIELD(const Clip*, soundIn1, nullptr);       // onto the barrel,
    FIELD(const Clip*, soundIn2, nullptr);       // and down onto the frame
    FIELD(const Clip*, soundOut1, nullptr);      // up from it,
    FIELD(const Clip*, soundOut2, nullptr);      // and off

    // What must hold for it to tip up: nothing but the guard is its rear stop, and that is open.
    RULE(Condition, canTip, toBeSaid);
    // The recoil spring lies round the barrel. No hand holds a slide that is tipped more than half: it pushes
    // that forward.
    RULE(Question, pushedOffWhen, never);

    // Something moves into its way: it goes no further back now than that share of its travel, and gives way
    // if it stands there.
    void keepForwardOf(float share) { rearmost = share; }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
    void endRecoil() override;

private:
    float rearmost = 1;
};

// It turns about its rear end, from `toAngle`, closed, down to `fromAngle`. Fully down, it stays open.
class TriggerGuard : public DetailFixed {
public:
    enum State { closed, opened };

    FIELD(TippingSlide*, slide);
    FIELD(Vec3, openedAngle);                 // where it rests then
    FIELD(float, opensBelow, 0.01f, kShare);  // ... from there on, as a share of the way up
    FIELD(Vec3, onSlideAngle, kNoAngle);      // a tipped slide keeps it from closing any further, or at all
    // Between there and closed its nose pushes a slide at the rear forward, over that share of its travel.
    FIELD(float, noseReach, 0.0f, kShare);
    // So far down it goes while it may not open, as a share of the way up.
    FIELD(float, blockedAt, 0.0f, kShare);
    FIELD(bool, isOpenWhenStripped, false);  // how a game begins with the weapon taken apart
    FIELD(const Clip*, soundOpen);
    FIELD(const Clip*, soundClose);

    RULE(Condition, mayOpen);

    bool isOpen() const { return state == opened; }

protected:
    void describe(Legs& legs) override;
    void afterOnAllDetach() override;
    void afterOnUpdate() override;

private:
    bool isUnderSlide() const;

    Vec3 highest{0};  // now
};
