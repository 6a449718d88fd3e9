// A trigger that a finger pulls from its rest to a limit: by pressing it, or by drawing it as far as it
// likes.
#pragma once

#include <algorithm>

#include "core/mechanisms/fire_control/fire_selector.h"

// A finger that comes down on a trigger and lies still squeezes it. Even the shortest press is a whole pull.
// One that moves draws the trigger as it goes. Once it has pulled that it may tremble: only as it goes back
// from the farthest place where it was, the trigger comes forward with it. Each press is a pull of its own,
// however soon it follows: for that the trigger first comes forward, and the action to rest. One that can let
// nothing go is over with the finger.
class Squeeze {
public:
    // So fast it pulls, in degrees or units for each second.
    static constexpr float kTurnSpeed = 720;
    static constexpr float kSlideSpeed = 3;

    // A finger has come down on it.
    void begin();
    void reset() { *this = Squeeze(); }
    // In every pass, before the trigger moves: the way of a pull, whether it is fully pulled, or at rest,
    // whether a pull is of any use now, and whether it fires a burst.
    void follow(const DetailController& trigger, Vec3 way, bool isPulled, bool isAtRest, bool isUseful,
                bool isBurst = false);
    // For how many seconds it has been squeezed; 0 when it isn't.
    float lasts() const { return std::max(0.0f, pressed - kPatience); }
    // The finger squeezes it, or keeps it pulled.
    Question isOn() const {
        return [this] { return lasts() > 0 || keeps; };
    }
    // It comes forward for the next pull.
    Question isLetOut() const {
        return [this] { return owed > 0 && lasts() == 0; };
    }

private:
    static constexpr float kPatience = 0.05f;  // in which a finger may begin to draw it
    // So long a tap pulls. Where a mechanism counts the shots it lasts until that has stopped them.
    static constexpr float kTap = 0.07f;
    static constexpr float kTapForBurst = 0.2f;

    // Whether earlier presses still keep the last one waiting.
    bool waits(const DetailController& trigger, float pass);

    float whole = kTap;
    int owed = 0;           // presses that have not pulled yet
    float down = 0;         // seconds that the last one has lasted
    float pressed = 0;      // ... since the one began that pulls
    bool hasPulled = true;  // that one has, or will do so though the finger has left
    float pulledFor = 0;    // seconds
    float resetFor = 0;
    float farthest = 0;  // so far the finger has drawn it that has pulled it
    bool keeps = false;
};

// At rest it stands at `toAngle`, fully pulled at `fromAngle`. One with a path slides along that instead.
class Trigger : public DetailFixed {
public:
    enum State { released, pulled };

    // A finger is on it, or has tapped it a moment ago: that still pulls.
    Condition isWorked() {
        return {[this] { return touchedDown || squeeze.lasts() > 0; }, "no finger pulls it"};
    }

    FIELD(const Clip*, soundPushed, nullptr);  // as it comes to either end
    FIELD(FireMode*, selector, nullptr);       // on safe it stops the trigger

    // What else does: another safety. A few don't stop it, but what it would let go.
    RULE(Condition, safeWhen, never);
    // What stops it though no safety is on.
    RULE(Question, stoppedWhen, never);

    bool isTrigger() const override { return true; }
    bool isReadyToPull() const override { return hasToLetGo() && !isStopped(); }
    int stopsOnWayTo(int leg) const override { return leg == pulled && isOnSafe(); }
    void onStart() override;
    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;
    // A safety keeps it from letting anything go.
    bool isOnSafe() const { return isSafe() || (selector && selector->fireMode() == FireMode::safe); }
    bool isStopped() const { return isOnSafe() || stoppedWhen(); }
    // A sear holds something, or a pull would draw it back itself.
    virtual bool hasToLetGo() const;

    float triggeredPercent = 0;  // how far it is pulled
    float travelled() const override { return triggeredPercent; }
    float* toldTravel() override { return &triggeredPercent; }

protected:
    void describe(Legs& legs) override;
    // What holds it elsewhere: the hammer pushes it, the safety stops it.
    virtual Vec3 restAngle() const { return toAngle; }
    virtual Vec3 limitAngle() const { return fromAngle; }
    // How far a trigger that slides can be pulled, as a share of its path.
    virtual float limitPull() const { return 1; }
    // How far it is squeezed in so many seconds.
    virtual Vec3 squeezedAngle(float) const { return limitAngle(); }

    // Nothing but its spring has moved it.
    virtual bool isAtRest() const;
    // The mechanism counts the shots of a pull.
    bool isOnBurst() const;

    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    bool slides() const { return moveBoundsObj; }

    Vec3 rest{0};  // now
    Vec3 limit{0};
    const Condition isSafe = later(safeWhen);
    Squeeze squeeze;
    Vec3 squeezed{0};
    float mostPull = 1;
    float idle = 1;  // seconds of the game since it had something to let go
};
