// The usual fire control of a weapon that fires from a closed bolt: a trigger whose hook holds the hammer, a
// disconnector that catches it while the trigger is pulled, and an automatic sear that keeps it back until
// the bolt has closed.
#pragma once

#include "core/mechanisms/fire_control/hammer.h"
#include "core/mechanisms/fire_control/trigger.h"

class AutomaticSear;
class Disconnector;
class RateReducer;
class SearedHammer;

// What may hold the hammer.
class Sear {
public:
    virtual ~Sear() = default;
    virtual bool isHolding() const = 0;
};

class HookedTrigger : public Trigger {
public:
    FIELD(Vec3, safetyAngle);    // as far as it goes on safe
    FIELD(Vec3, onDecockAngle);  // from here on it frees the hammer, and there it rests while that is down
    FIELD(SearedHammer*, hammer);

    bool isHammerReleased() const { return object->localEuler().y < onDecockAngle.y; }

protected:
    Vec3 restAngle() const override;
    Vec3 limitAngle() const override;
};

class SearedHammer : public NotchedHammer {
public:
    enum Cocked { free, onTrigger, onDisconnector, onSafeCock, onAutoSear };

    FIELD(Vec3, onTriggerAngle);             // held by the trigger,
    FIELD(Vec3, onDisconnectorAngle);        // by the disconnector,
    FIELD(Vec3, onAutoSearAngle, kNoAngle);  // and by the automatic sear, if it has one
    // Pushed back no further than that the trigger catches it as well, and a pull only lets it down.
    FIELD(Vec3, safeCockAngle, kNoAngle);
    FIELD(const Clip*, soundOnTrigger);
    FIELD(const Clip*, soundOnDisconnector);
    FIELD(const Clip*, soundOnAutoSear, nullptr);
    FIELD(HookedTrigger*, trigger);
    FIELD(Disconnector*, disconnector, nullptr);
    PART(Sear*, burst, "ratchet", nullptr);  // holds it on the same notch when a burst is through
    FIELD(AutomaticSear*, autoSear, nullptr);
    FIELD(RateReducer*, rateReducer, nullptr);
    // How a game begins, with the weapon assembled and taken apart.
    FIELD(bool, isCockedAtStart, false);
    FIELD(bool, isCockedWhenStripped, true);

    // While that holds it stands cocked, whatever it was before: the receiver around it is open.
    RULE(Question, isExposed, never);

    bool isHeldBySear() const override { return CockedState > free && CockedState != onSafeCock; }
    void check(const Complaint& report) override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
    float fallSpeedNow() const override;
    void afterOnAllAttach() override { beginOnNotch(isCockedAtStart ? onTrigger : free); }
    void afterOnAllDetach() override { beginOnNotch(isCockedWhenStripped ? onTrigger : free); }
};

// Follows a pulled trigger, but not in automatic fire or in bursts, and holds the hammer until that is let
// go.
class Disconnector : public DetailFixed {
public:
    FIELD(SearedHammer*, hammer);
    FIELD(HookedTrigger*, trigger);
    FIELD(FireMode*, selector, nullptr);

    bool isHolding() const;

protected:
    void afterOnUpdate() override;
};

// The last notch of the hammer is its own.
class AutomaticSear : public DetailFixed {
public:
    FIELD(NotchedHammer*, hammer);
    PART(Slide*, carrier, "boltCarrier");  // lifts it when it closes
    FIELD(FireMode*, selector, nullptr);   // given where it holds in automatic fire alone

    bool isHolding() const { return isOn() && !carrier->isOnFirePosition(); }
    const DetailController* movesAfter() const override { return carrier; }

protected:
    void afterOnUpdate() override;

private:
    bool isOn() const { return !selector || selector->fireMode() == FireMode::automatic; }
};

// A hook that the hammer pushes aside as it is cocked. Falling it has to push it aside once more, which takes
// time.
class RateReducer : public DetailFixed {
public:
    FIELD(SearedHammer*, hammer);
    FIELD(Vec3, SlowerStartAngle);         // of the hammer, where the two meet,
    FIELD(Vec3, SlowerEndAngle);           // and where it has passed
    FIELD(float, slowness, 0.2f, kShare);  // the share of its speed that the hammer keeps on the way
    FIELD(DetailController*, HeadObj);

    bool isSlowing() const;

protected:
    void afterOnUpdate() override;
    void afterOnAllAttach() override { isCocked = false; }

private:
    // How far the hammer has pushed it aside.
    float getPushed() const;

    bool isCocked = false;  // the hammer is behind it
};
