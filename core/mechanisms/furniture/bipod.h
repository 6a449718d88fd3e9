// A bipod that folds. Its legs hang on a head, and a finger that takes hold of one moves the head.
#pragma once

#include "core/mechanisms/fire_control/selector.h"
#include "core/mechanisms/takedown/touch_point.h"

// Folded at `fromAngle`, spread at `toAngle`. With a `middleAngle` it is spread there, and `toAngle` is a
// second place to fold it to.
class Bipod : public Selector {
public:
    enum State { folded, spread, foldedForward };

    FIELD(Vec3, middleAngle, kNone);

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(spread); }

private:
    static constexpr Vec3 kNone{-1};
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
