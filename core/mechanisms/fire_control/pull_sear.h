// The fire control of a weapon whose selector only limits how far the trigger can be pulled: past one point
// the sear lets the hammer go once, past another one it never holds it. Between the shots an automatic sear
// does that, until the bolt has closed.
#pragma once

#include "core/mechanisms/fire_control/fire_group.h"

class PullSear;

class LimitedTrigger : public Trigger {
public:
    // Without a selector only the finger limits its pull.
    FIELD(Vec3, safetyAngle);            // as far as it goes on safe,
    FIELD(Vec3, singleAngle, kNoAngle);  // and for single shots; in automatic fire up to `fromAngle`

    // In automatic fire, too, it fires once when it is half pulled, and a hand can choose.
    FIELD(bool, hasHalfPull, false);

    // How far it is pulled there, from 0 to 1.
    float pullAt(const Vec3& angle) const { return (toAngle.y - angle.y) / (toAngle.y - fromAngle.y); }

    void check(const Complaint& report) override;

protected:
    Vec3 limitAngle() const override;
    Vec3 squeezedAngle(float seconds) const override;
};

class PulledHammer : public NotchedHammer {
public:
    enum Cocked { free, onSear, onAutoSear };

    FIELD(Vec3, onSearAngle);      // held by the sear,
    FIELD(Vec3, onAutoSearAngle);  // and by the automatic sear
    FIELD(const Clip*, soundOnSear);
    FIELD(const Clip*, soundOnAutoSear);
    FIELD(PullSear*, sear);
    FIELD(AutomaticSear*, autoSear);

    // While that holds it stands cocked, whatever it was before: what it sits in is open, or off.
    RULE(Question, isExposed, never);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
    void afterOnAllAttach() override { beginOnNotch(free); }
    void afterOnAllDetach() override { beginOnNotch(onSear); }
};

class PullSear : public DetailFixed {
public:
    // As shares of the whole pull.
    FIELD(float, oncePast, kShare);
    FIELD(float, alwaysPast, kShare);
    FIELD(float, againBelow, kShare);           // let back so far, it can let the hammer go once more,
    FIELD(const Clip*, soundConnect, nullptr);  // and is heard
    // How far the passing tooth of the hammer presses it aside: a share of its turn, by the hammer's angle.
    FIELD(Curve, curveOnHammer, kShare);
    FIELD(LimitedTrigger*, trigger);
    FIELD(PulledHammer*, hammer);

    bool isHolding() const;

    // A weapon that fires on safe is a mistake of its drawing.
    void check(const Complaint& report) override;

protected:
    void afterOnUpdate() override;
    void afterOnAllAttach() override;

private:
    bool isToothPassing() const;

    bool hasLetGo = false;
};
