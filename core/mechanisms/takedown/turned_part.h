// A part that is turned free and then slides off: a silencer on its lugs, the regulator of a gas system.
#pragma once

#include "core/parts/detail_detachable.h"

// It is turned free while a finger holds it, then slides off. Let go in its seat it locks again.
class TurnedPart : public DetailDetachable {
public:
    enum Phase { locked, onRail };

    FIELD(Object*, AttachedBounds);
    FIELD(float, turningSpeed, 270, kAbove0);  // degrees for each second
    FIELD(bool, isUsedTurned, false);          // let go in its seat it stays turned
    FIELD(const Clip*, soundIn1, nullptr);
    FIELD(const Clip*, soundIn2, nullptr);
    FIELD(const Clip*, soundOut1, nullptr);  // taken hold of,
    FIELD(const Clip*, soundOut2, nullptr);  // turned free,
    FIELD(const Clip*, soundOut3, nullptr);  // and off

    // Turned free it comes out by itself, also from its seat.
    RULE(Condition, isPushedOut, never);

    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;

protected:
    void describe(Legs& legs) override;
};
