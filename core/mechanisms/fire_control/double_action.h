// What fires a pistol or revolver whose trigger cocks the hammer or only lets it go: the hammer, the trigger,
// and the safety that lets the hammer down. Single action is the same without the draw.
#pragma once

#include "core/mechanisms/fire_control/hammer.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "core/mechanisms/levers/selector.h"

class DoubleActionTrigger;

// A hammer that the trigger also draws back and lets go.
class DoubleActionHammer : public NotchedHammer {
public:
    enum Cocked { free, onHalfCock, onSear };

    FIELD(Vec3, PreCockedAngle, kNoAngle);        // half cock, if it has that notch
    FIELD(Vec3, CockedAngle);                     // held by the sear
    FIELD(Vec3, DoubleActionEndAngle, kNoAngle);  // so far a whole pull draws it, if it does
    FIELD(Vec3, SafetyAngle, kNoAngle);           // as far as a finger draws it while the trigger is stopped
    FIELD(bool, isDownAtStart, false);            // where others begin a game on half cock
    FIELD(bool, isCockedWhenStripped, false);     // how a game begins with the weapon taken apart
    FIELD(DoubleActionTrigger*, trigger);
    FIELD(DetailController*, searObj, nullptr);     // holds at `fromAngle`, is out of the way at `toAngle`
    FIELD(DetailController*, leafSpring, nullptr);  // goes with it
    FIELD(const Clip*, soundCock);
    FIELD(const Clip*, soundPreCock, nullptr);
    FIELD(const Clip*, soundDecock, nullptr);  // let down by the safety

    // What else must hold for its notches to catch: no safety lifts the sear.
    RULE(Question, catchesWhen);

    bool isDown() const { return object->localEuler().y < restAngle().y + 1; }
    // How far it is drawn back towards its sear.
    float getCockedPercent() const;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOnNotch(hasHalfCock() && !isDownAtStart ? onHalfCock : free); }
    void afterOnAllDetach() override;
    void afterOnUpdate() override;
    float ledBack() override;
    Vec3 limitAngle() const override;
    const Clip* missSound() const override { return catchesWhen() ? soundMisFire : soundDecock; }

private:
    bool hasHalfCock() const { return PreCockedAngle != kNoAngle; }
    // The sear stands in one of its notches now.
    bool isOnNotch() const;

    bool isOnTrigger = false;  // which takes it along; let go, it is taken only from where it rests
};

class DoubleActionTrigger : public Trigger {
public:
    FIELD(DoubleActionHammer*, hammer);
    FIELD(Vec3, onCockedAngle, kNoAngle);  // its rest while the hammer is cocked, if that is another one
    FIELD(bool, goesWithHammer, false);    // the hammer takes it there as it is drawn back
    FIELD(Vec3, safetyAngle, kNoAngle);    // as far as it goes while it is stopped,
    FIELD(Vec3, halfCockAngle, kNoAngle);  // ... and with the hammer on half cock, if that stops it
    // The same for one that slides, as shares of its path.
    FIELD(float, safetyPull, 1, kShare);
    FIELD(float, halfCockPull, 1, kShare);
    PART(DetailController*, rodObj, "hand", nullptr);
    FIELD(Object*, rodLookTo, nullptr);
    FIELD(const Clip*, soundConnect, nullptr);         // it can let the hammer go again,
    FIELD(const Clip*, soundOnDoubleAction, nullptr);  // ... and draw it

    // What else must hold for it to reach the hammer: no safety has cut it off.
    RULE(Question, connectedWhen);
    // Held through a shot it takes hold of the hammer again, and fires on.
    RULE(Question, firesOnWhen, never);

    // How far it draws the hammer: 1 where it lets it go.
    float getDrawPercent() const { return drawPercent; }
    bool isReleasing() const { return isConnected() && drawPercent == 1; }
    // It frees the half-cock notch a little before: the hammer must not be caught there on its way.
    bool isFreeingHalfCock() const { return isConnected() && drawPercent > 0.85f; }
    bool isConnected() const { return !isDisconnected && connectedWhen(); }
    bool hasToLetGo() const override;

    void check(const Complaint& report) override;
    std::string heldUp() const override { return isOnHalfCock() ? "; the hammer is at half cock" : ""; }

protected:
    Vec3 restAngle() const override;
    Vec3 limitAngle() const override;
    float limitPull() const override;
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    // The sear stands in that notch, and stops it. A slide that draws the hammer past it has cut the trigger
    // off.
    bool isOnHalfCock() const {
        return !isDisconnected && hammer->CockedState == DoubleActionHammer::onHalfCock;
    }

    float drawPercent = 0;
    bool isDisconnected = false;  // by the slide, until it is let go
    bool isSpent = false;         // it has let the hammer go, and has not been at rest since
};

// A safety that lets a cocked hammer down. It first keeps the blow from the cartridge, and lifts the sear
// only when it has come to its rest.
class DecockingSafety : public Selector {
public:
    enum State { on, off };

    FIELD(Vec3, offAngle);
    FIELD(Vec3, onAngle);

    bool isLiftingSear() const;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(off); }
};
