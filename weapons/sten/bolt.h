// The bolt of the Sten with its handle, the spring that drives it, and the cap that holds the spring in the
// receiver.
#pragma once

#include "core/mechanisms/action/bolt_handle.h"
#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/followers/followers.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "weapons/common/screwed_barrel.h"

class stenBolt : public RearBolt {
public:
    FIELD(Object*, FrontSafePoint);  // as far as it can be drawn back with the handle pushed in
    FIELD(ScrewedBarrel*, barrel);

    RULE(Condition, isBlocked, toBeSaid);  // the handle is pushed in

protected:
    void describe(Legs& legs) override;
    void afterOnStart() override { frontSafeAt = travelOf(FrontSafePoint); }
    void misfire() override { barrel->PushBySlide(); }

private:
    float frontSafeAt = 0;
};

// A tap on it with the bolt closed pushes it in, into a hole on the far side of the receiver, and another one
// out again.
class stenBoltHandler : public BoltHandle {
public:
    enum Phase { pushedIn = drawn + 1 };

    FIELD(Object*, FrontSafeBounds);  // from its seat to where it is pushed in
    FIELD(const Clip*, soundFrontSafetyOn);
    FIELD(const Clip*, soundFrontSafetyOff);

    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    float heldFor = 0;  // seconds
    bool canBeTap = false;
};

// Closes the receiver. Held, it presses itself in and turns; then it can be drawn off, with the spring behind
// it. The knob on it holds the stock: as long as one is on, that has the finger.
class stenRecoilCap : public DetailDetachable {
public:
    enum Phase { locked, turning, unlocked };

    FIELD(Object*, AttachedBounds);     // from its rest to where it is pressed in
    FIELD(Object*, PreAttachedBounds);  // from there to where it comes off
    FIELD(PressedBack*, springTip);
    FIELD(std::vector<LatchedPart*>, stocks);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    DetailController* handsOnTo() const override;
    bool isCatch() const override { return handsOnTo(); }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// It lies between cap and bolt. Without the cap it comes out as far as it is pressed.
class stenRecoil : public DetailDetachable {
public:
    enum Phase { inside };

    FIELD(Object*, AttachedBounds);  // from where the pressed cap holds it to where it comes off
    FIELD(PressedBack*,
          springTip);  // goes from its place when the spring is fully pressed to that when it is relaxed
    PART(stenRecoilCap*, cap, "endCap");
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    float capAt = 1;
};
