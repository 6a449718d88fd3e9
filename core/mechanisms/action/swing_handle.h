// A charging handle that lies folded on the slide, and swings out while that is worked.
#pragma once

#include "core/mechanisms/takedown/touch_point.h"
#include "core/parts/condition.h"

// Folded at `fromAngle`, swung out at `toAngle`.
class SwingHandle : public TouchPoint {
public:
    // Swung out with the weapon turned over, for one that goes to the side that is seen.
    FIELD(Vec3, angleFlipped, kNoAngle);
    FIELD(const Clip*, soundOpen, nullptr);
    FIELD(const Clip*, soundClose, nullptr);

    RULE(Question, swingsOut, toBeSaid);

    void onUpdate() override;
};
