// The frame of the M1928 with what it carries: the trigger, by which it is also drawn off, safety and
// selector.
#pragma once

#include "core/mechanisms/action/open_bolt.h"

class m1928FrameTrigger;

// Its catch sets it free; half way off the sear stops it until the trigger is pulled.
class m1928Frame : public DetailDetachable {
public:
    enum Phase { latched, freed };

    FIELD(Object*, AttachedBounds);
    FIELD(m1928FrameTrigger*, trigger);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundLock);

    RULE(Condition, passesSear, toBeSaid);  // what else lets it go on there

protected:
    void describe(Legs& legs) override;
};

// A finger that has pulled it, and draws on, takes a freed frame along and then has that.
class m1928FrameTrigger : public OpenBoltTrigger {
public:
    PART(m1928Frame*, frame, "gripFrame");

protected:
    Vec3 restAngle() const override;
    void afterOnUpdate() override;

private:
    bool drawsFrame = false;
    float pulledAt = 0;  // so far had the finger gone that way until then
};

// Forward to fire, back on safe.
class m1928FrameSafety : public Selector {
public:
    enum State { fire, safe };

    FIELD(Vec3, playAngle);  // as far as it goes while it can't be put on

protected:
    void describe(Legs& legs) override {
        restAt(legs, {{fire, "fire", &fromAngle}, {safe, "safe", &toAngle}});
    }
};

class m1928FrameSelector : public FireSelector {
public:
    FIELD(Vec3, playAtAuto);  // as far as it goes from either place while it can't be changed
    FIELD(Vec3, playAtSingle);
};
