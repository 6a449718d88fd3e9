// A bipod that folds. Its legs hang on a head, and a finger that takes hold of one moves the head.
#pragma once

#include "core/mechanisms/selector.h"
#include "core/mechanisms/touch_point.h"

// Folded at `fromAngle`, spread at `toAngle`.
class Bipod : public Selector {
public:
    enum State { folded, spread };

protected:
    void describe(Legs& legs) override {
        restAt(legs, {{folded, "folded", &fromAngle}, {spread, "spread", &toAngle}});
    }
    void afterOnAllAttach() override { beginOn(spread); }
};

// At `fromAngle` it lies against the other leg, as long as the bipod is folded or held; else it is spread, to
// `toAngle`.
class BipodLeg : public DetailFixed, public HoldOnOther {
public:
    FIELD(Bipod*, head);
    FIELD(Vec3, tableAngle);  // spread on the side on which the weapon lies
    FIELD(bool, isLeft, false);

    DetailController* other() const override { return head; }

protected:
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    Vec3 wantedAngle() const;
};
