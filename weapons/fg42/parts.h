// What no other weapon has like the FG 42: a slide that waits open for bursts and nearly closed for single
// shots, the selector that goes with it, a sprung stock, and a bayonet that fits either way round.
#pragma once

#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/takedown/latched_part.h"

// Its sear has two notches to catch it by. While it rests on one of them it is not handed to the other.
class fg42Slide : public RearBolt {
public:
    FIELD(Object*, FrontNotch);  // with a cartridge in the chamber, and the bolt still locked
    FIELD(Object*, RearNotch);
    // How far it opens, as a share of its way to where the handle comes out: in a closed receiver, and on
    // safe from the front, and from its front notch.
    FIELD(float, closedStop, kShare);
    FIELD(float, safeStop, kShare);
    FIELD(float, cockedSafeStop, kShare);

    RULE(Question, waitsOpenWhen, toBeSaid);  // else it waits on its front notch
    RULE(Condition, isShutIn, toBeSaid);
    RULE(Condition, isSafe, toBeSaid);

    bool isOpenNotch() const { return same(OnSearPoint->position(), RearNotch->position()); }
    // So far back that it may rest on a notch.
    bool isCocked() const;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// A new mode is in force only when the slide is forward, or let go from its front notch.
class fg42Selector : public FireSelector {
public:
    FIELD(fg42Slide*, slide);
    PART(OpenBoltTrigger*, trigger, "trigger");

    int fireMode() const override { return state == safe ? int{safe} : inForce; }
    // The mode by which the slide is caught, on safe the one before.
    int inForceMode() const { return inForce; }

protected:
    void afterOnAllAttach() override;
    void afterOnAllDetach() override;
    void afterOnUpdate() override;

private:
    int inForce = automatic;
};

// Latched it still gives a little: pushed forward it clicks there, and its spring drives it home again. Only
// its button lets it go.
class fg42Stock : public LatchedPart {
public:
    FIELD(Object*, PressedBounds);  // from its seat as far forward as it gives
    FIELD(const Clip*, soundFront);
    FIELD(const Clip*, soundRear);

    PART(DetailController*, button, "stockButton");

    bool isHome() const { return isLatched() && travelled() < 0.01f; }

protected:
    void describe(Legs& legs) override;
};

// Who takes it by its point fixes it, who takes it by its other end stows it.
class fg42Bayonet : public DetailDetachable {
public:
    enum Phase { stowed, fixed };

    // From its mount to where it comes off: with its point to the rear, and to the front.
    FIELD(Object*, StowedBounds);
    FIELD(Object*, FixedBounds);
    FIELD(Vec3, fixedAngle);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundSeat);    // home,
    FIELD(const Clip*, soundUnseat);  // and out of its catch
    FIELD(const Clip*, soundOut);

    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { turn(false); }
    void afterOnAllDetach() override { turn(false); }

private:
    void turn(bool isToBeFixed);

    bool isTurned = false;
    Vec3 carriedAngle{0};
};
