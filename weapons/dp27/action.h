// The action of the DP-27: the carrier with its rod, and what sits on it.
#pragma once

#include "core/mechanisms/action/locking_flap.h"
#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/followers/followers.h"

// Which gas drives the carrier: each full pull turns it to the next of three settings. It slides off the
// barrel once that is out.
class dp27GasTube : public DetailDetachable {
public:
    enum Phase { seated };

    FIELD(Object*, SettingBounds);   // as far as it is pulled to be turned
    FIELD(Object*, AttachedBounds);  // from its seat off the barrel
    FIELD(Vec3, settingTurn);        // from one setting to the next
    FIELD(DetailController*, barrel);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundChange);

    // How strongly the gas of a shot drives the carrier; 0 without the tube.
    float drive() const;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { turnTo(0); }
    void afterOnAllDetach() override { turnTo(0); }

private:
    void turnTo(int next);

    int setting = 0;
    Vec3 angle{0};
};

class dp27BoltCarrier : public RearBolt {
public:
    // Far enough forward for the sleeve on its rod to be turned.
    bool isClosed() const { return isInside() && getOpenPercent() < 0.05f; }
};

// It holds the carrier back until the trigger draws it down, and gives way to a carrier that passes over it.
class dp27Sear : public Follower {
public:
    FIELD(OpenBoltTrigger*, trigger);

protected:
    void follow() override;
};

// A sleeve on the rod, behind the recoil spring. Turned shut it is held by the receiver, and the spring
// works; turned open it goes with the carrier.
class dp27BoltCarrierFixator : public DetailDetachable {
public:
    enum Phase { shut, open, sliding };

    FIELD(Object*, FixedBounds);    // where it stands in the receiver,
    FIELD(Object*, UnfixedBounds);  // and on the rod, from there to where it comes off
    FIELD(dp27BoltCarrier*, boltCarrier);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundOpen);
    FIELD(const Clip*, soundClose);

    RULE(Condition, canSlide, toBeSaid);  // nothing on the rod is before it

protected:
    void describe(Legs& legs) override;
};
