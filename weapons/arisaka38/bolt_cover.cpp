/*
 * Lets the locked dust cover sound once each time the bolt arrives at an end of its lift or
 * travel.
 */
#include "weapons/arisaka38/bolt_cover.h"

#include <cmath>
#include <utility>

COMPONENT(arisaka38BoltCover);

void arisaka38BoltCover::afterOnUpdate() {
    constexpr float kThere = 0.01f;
    TurnedPart::afterOnUpdate();
    // Handle down gives 0, handle up 1 and fully drawn 2; 1.5 is half way back and counts as under
    // way.
    const float open = bolt->getLift() + bolt->getOpenPercent();
    const bool wasThere = std::exchange(isBoltThere, std::abs(open - std::round(open)) < kThere);
    if (isBoltThere && !wasThere && AttachedPhase == locked) soundCtrl->PlaySound(soundOnBolt);
}
