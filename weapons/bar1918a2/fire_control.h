// The fire control of the M1918A2: how far the trigger goes decides how it fires.
#pragma once

#include "core/mechanisms/action/open_bolt.h"
#include "weapons/bar1918a2/action.h"

// It stops the trigger before the sear lets go, just after that, or not at all.
class barSelector : public Selector {
public:
    enum State { safe, fast, slow };

    FIELD(Vec3, midAngle);

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(fast); }
};

// Pulled fully it is disconnected from the sear. From then on a stop lever holds that down, and lets it catch
// the slide as soon as the trigger is let back a little.
class barTrigger : public OpenBoltTrigger {
public:
    FIELD(Vec3, OnAutoAngle);  // as far as it goes in fast fire
    PART(barSelector*, rateSelector, "selector");
    FIELD(barBuffer*, buffer);
    FIELD(float, disconnectsAt, 0.63f, kShare);  // as shares of the whole pull
    FIELD(float, connectsBelow, 0.1f, kShare);

    bool isSlow() const { return isDisconnected && triggeredPercent > disconnectsAt; }

protected:
    void afterOnStart() override;
    Vec3 limitAngle() const override;
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    bool isDisconnected = false;
};

// Seen only: the trigger lets it down, and so does the slide that passes over it. The block that carries it
// gives way a little when the slide lands on it.
class barSear : public DetailFixed {
public:
    FIELD(barTrigger*, trigger);
    FIELD(barSlide*, slide);
    FIELD(DetailController*, searBlockObj);

protected:
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    bool isBehindIt = false;  // the slide, about to land
    bool isSearBlockOnShake = false;
};
