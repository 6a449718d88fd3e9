// What lies under the cover of a receiver: a bolt carrier that is lifted out at the rear, and the recoil
// spring on its rod, whose end holds the cover shut. They find each other by name.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "engine/base/curve.h"

class ReceiverCover;
class RecoilRod;

class LiftedCarrier : public Slide {
public:
    enum Phase { inside, lifted, comingOut };

    FIELD(Object*, PreAttachedBounds);  // from the rear stop up and back out of the receiver
    FIELD(Vec3, liftedAngle);
    FIELD(float, safeStop, kShare);          // how far it opens with the selector on safe,
    FIELD(float, hammerStop, 1.0f, kShare);  // and when the hammer is down as well, if that stops it earlier
    // Let go on its way out it slides back in so fast, in units for each second; less where it slides off.
    FIELD(float, slideInSpeed, 1.0f);
    // A shot that no spring brakes throws it up at the rear, if it can leave there.
    FIELD(bool, isThrownUp, true);
    FIELD(FireSelector*, selector);
    FIELD(NotchedHammer*, hammer, nullptr);
    FIELD(DetailDetachable*, bolt, nullptr);  // has to be in it, or off, when it goes in
    FIELD(RecoilRod*, recoilSpring);
    FIELD(ReceiverCover*, cover);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut);

    // What drives it shut while the recoil spring is out.
    RULE(Question, isPushedShut, never);

    bool isSprung() const override;
    // So far back that it stands in the way of the selector.
    bool isDrawnBack() const;
    Condition drawnBack() const {
        return {[this] { return isDrawnBack(); }, "the carrier is drawn back"};
    }

protected:
    void describe(Legs& legs) override;
    void endRecoil() override;
};

class RecoilRod : public DetailDetachable {
public:
    enum Phase { seated, lifted, comingOut };

    FIELD(Object*, AttachedBounds);     // from its notch to where it is pushed free of it
    FIELD(Object*, PreAttachedBounds);  // from there out of the carrier
    FIELD(Vec3, detachedAngle);
    // Let go on its way out it slides back so fast, in units for each second; less where it is pushed out.
    FIELD(float, homeSpeed, 2.0f);
    // How far it is pressed in, as a share of `AttachedBounds`: by a hand on the closed cover,
    FIELD(float, pressedByHand, 0.5f, kShare);
    // and by the cover itself, by how far that is shut.
    FIELD(Curve, pressedByCover, Curve({{0, 0}}), kShare);
    FIELD(LiftedCarrier*, boltCarrier);
    // It goes in behind an open carrier as well, and drives that home from the first.
    FIELD(bool, pushesOnWayIn, false);
    FIELD(ReceiverCover*, cover);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    bool pushesCarrier() const { return AttachedPhase == seated || (pushesOnWayIn && !isOff()); }

protected:
    void describe(Legs& legs) override;

private:
    float getPress() const;
};

class ReceiverCover : public HingedPart {
public:
    FIELD(RecoilRod*, recoilSpring);
    FIELD(LiftedCarrier*, boltCarrier);
    // Let go while it is shut further than this it falls shut, if the spring can hold it; else it swings
    // open.
    FIELD(float, fallsShutFrom, 0.0f, kShare);

    // A shot has thrown the carrier against the rear of the receiver, with no spring before it.
    virtual void knock() {}

protected:
    void describe(Legs& legs) override;
};
