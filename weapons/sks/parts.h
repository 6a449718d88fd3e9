// Parts of the Simonov SKS that work like no others.
#pragma once

#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/hinged_part.h"

// Stock, trigger housing and magazine: they swing down, and come off, only on a rifle that is fired with.
// They are no part of the field strip.
class sksLowered : public HingedPart {
public:
    // What else is off, or out of its way.
    RULE(Condition, isFree, never);

    void onAllDetach() override { onAllAttach(); }

protected:
    void describe(Legs& legs) override;
};

// It drives the bolt carrier, and is no part of the field strip either.
class sksPusher : public GasRod {
public:
    void onAllDetach() override { onAllAttach(); }
};

// Turned up it slides out, and only then lets the cover go.
class sksCoverLever : public LockLever {
public:
    enum State { pushedIn = open + 1 };

    FIELD(Object*, OutBounds);  // the way it slides out

    bool isOut() const;
    // The cover that is pushed home takes it along: turned back a little it stays in until a hand turns it.
    void slideHome();

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override;
    void afterOnAllDetach() override;
    void afterOnUpdate() override;

private:
    Vec3 pushedInAngle{0}, lockingAngle{0}, openingAngle{0};
};

// Holds the gas tube when it is locked, and, turned right round, lets the pusher out.
class sksTubeLever : public Selector {
public:
    enum State { locked, middle, open };

    FIELD(Vec3, middleAngle);
    FIELD(Vec3, blockedAngle);  // no further with the gas tube on

protected:
    void describe(Legs& legs) override {
        restAt(legs,
               {{locked, "locked", &fromAngle}, {middle, "middle", &middleAngle}, {open, "open", &toAngle}});
        // A click is not enough.
        for (const int end : {locked, open}) {
            legs.also(end, middle).orClicked(never);
            legs.also(middle, end).orClicked(never);
        }
    }
    void afterOnAllAttach() override { beginOn(locked); }
    void afterOnAllDetach() override { beginOn(middle); }
};

class sksBayonet : public Selector {
public:
    enum State { folded, between, extended };

    FIELD(Vec3, middleAngle);
    FIELD(Vec3, blockedAngle);  // no further with the cleaning rod half out

    // A finger that goes on takes it further.
    void onTouch(Vec3 touch_position) override {
        takeAgain(touch_position);
        Selector::onTouch(touch_position);
    }

protected:
    void describe(Legs& legs) override {
        restAt(legs, {{folded, "folded", &fromAngle},
                      {between, "between", &middleAngle},
                      {extended, "extended", &toAngle}});
    }
};
