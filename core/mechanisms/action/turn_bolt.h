// A bolt that is worked by hand: its handle is lifted, it is drawn back, pushed forward and turned down
// again.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/followers/followers.h"
#include "core/parts/detail_fixed.h"

class BoltStop;

// The turn of its handle draws the closed bolt along a cam. At the rear a bolt stop holds it in the weapon.
class TurnBolt : public DetailDetachable, public Breech {
public:
    // While its handle turns it counts as closed.
    enum Phase { closed, drawn, comingOut, turning };

    // With the handle down at `fromAngle`, up at `toAngle`.
    FIELD(Object*, AttachedBounds0);                        // as far as the turn of the handle takes it,
    FIELD(Curve, curve0, Curve({{0, 0}, {1, 1}}), kShare);  // by how far that is lifted,
    FIELD(Object*, AttachedBounds1);                        // from there back to the bolt stop,
    FIELD(Object*, AttachedBounds2);                        // and on out of the weapon
    FIELD(Vec3, DetachedAngle, 0.0f);
    FIELD(BoltStop*, stop, nullptr);
    FIELD(float, portStop, 0.9f, kShare);  // drawn back so far it is clear of what goes into the magazine
    static constexpr float blockedLift = 0.02f;  // the play of its handle while that is blocked
    FIELD(FireShaker*, fireShakerObj);
    FIELD(const Clip*, soundUp);
    FIELD(const Clip*, soundDown);
    FIELD(const Clip*, soundBack);
    FIELD(const Clip*, soundForward);
    FIELD(const Clip*, soundOnStop, nullptr);  // against what obstructs it
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    // What keeps its handle down: the safety.
    RULE(Condition, blockedWhen, never);
    // Something stands in the way of the bolt that is drawn back: the follower of an empty magazine, a clip.
    RULE(Condition, obstructedWhen, never);

    // How far its handle is up: 0 locked, 1 free to be drawn.
    float getLift() const;
    // Turned down so far that a blow reaches the cartridge.
    bool isLocked() const { return getLift() < 0.17f; }
    bool isPortOpen() const;

    bool isInside() const override { return AttachedPhase == closed || AttachedPhase == drawn; }
    bool isWorking() const override { return isInside(); }
    float getOpenPercent() const override;
    bool isDriven() const override { return false; }  // but by hand
    bool isSprung() const override { return false; }
    DetailController& part() override { return *this; }
    // The shot only shakes the weapon.
    void Fire() override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    void liftWithPull();
    bool isAgainstStop() const;

    float pulled = 0;  // so far back the hand has gone while it lifts the handle: then the bolt follows it
    bool wasAgainstStop = false;
};

// Held open, it lets the bolt pass; drawn backwards, it takes a bolt along that has come up to it.
class BoltStop : public DetailFixed {
public:
    enum State { closed, open };

    FIELD(TurnBolt*, bolt);
    FIELD(Curve, curveOnBolt, kShare);  // how far a bolt that passes pushes it aside, by how far that is out
    FIELD(int, axis, 2, Range{0, 2});   // about which it turns: 0, 1 or 2 for its own x, y or z

    // It is drawn along that way.
    bool isDrawn(const Object* path) const;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    Vec3 restAngle{0};  // now
};

// What goes as the bolt does, beside it or on it: an ejector, a plunger.
class MovesWithBolt : public Follower {
public:
    FIELD(TurnBolt*, bolt);
    // How far, by how far that is open: 1 with its handle up, 2 drawn right back.
    FIELD(Curve, curve, kShare);

protected:
    void follow() override;
};

// Rides on a bolt, and takes back its turn: so all that sits on it stays upright.
class UprightOnBolt : public Follower {
public:
    FIELD(TurnBolt*, bolt);

protected:
    void follow() override;
};

// Rides on something that stays upright there, and turns with the bolt all the same: a head that a connector
// carries.
class TurnsWithBolt : public Follower {
public:
    FIELD(TurnBolt*, bolt);

protected:
    void follow() override;
};
