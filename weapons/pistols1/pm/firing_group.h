// The trigger, whose bar carries the cocking lever; the sear that the lever lifts; hammer and safety lever.
#pragma once

#include "engine/base/curve.h"
#include "weapons/pistols1/blowback/firing_group.h"

class PM_kurok : public BlowbackHammer {
public:
    FIELD(Object*, objKurokSpring);  // turns along with it
    FIELD(float, springTurn, 15);    // ... by so many degrees

protected:
    void moveSpring() override;
};

class PM_spusk : public BlowbackTrigger {
public:
    FIELD(Vec3, maxAngleBlockedByRychagVzvoda);      // fully pulled, with the slide out of battery
    FIELD(Object*, objRychag);                       // the cocking lever at the end of the bar
    FIELD(Object*, objRychagLookToPointOtboy);       // ... where it points after a shot
    FIELD(Object*, objRychagLookToPointOnKurok);     // ... at rest on the hammer
    FIELD(Object*, objRychagLookToPointOnSheptalo);  // ... lifting the sear
    FIELD(Object*, objTiagaSpring);
    FIELD(float, springTurn, 17);

    void disconnect() override { razobsitelIsOn |= FireAnglePercent > 0; }
    bool liftsSear() const { return SamovzvodAnglePercent >= kLiftsSear; }

    bool razobsitelIsOn = false;  // disconnected until it is let go

protected:
    void limitPull() override;
    void moveBar() override;

private:
    static constexpr float kLiftsSear = 0.76f;
};

class PM_sheptalo : public BlowbackSear {
public:
    FIELD(PM_spusk*, objSpusk);
    FIELD(Object*, SheptaloZacepPoint);  // of the sear: met by the lever
    FIELD(Object*, RychagColliderObj);   // the lever
    FIELD(Curve, curveOnHammer0);        // how it lies on the hammer, by the hammer's travel
    FIELD(Curve, curveOnHammer2);        // ... on the cocked hammer
    FIELD(Vec3, otboyAngle);             // ... on the rebounding one

protected:
    void follow() override;

private:
    Vec3 getKurokContactAngle() const;
    void liftByLever();
};

class PM_predohr : public BlowbackSafety {
public:
    enum State { single, hold };  // off, on

    PM_predohr() : BlowbackSafety({{"single", &singleAngle}, {"hold", &holdAngle}}) {}

    FIELD(Vec3, holdAngle);
};
