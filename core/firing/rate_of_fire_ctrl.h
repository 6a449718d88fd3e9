// The measured rate of fire, shown for a moment after each shot of a burst.
#pragma once

#include "engine/ui/text.h"

class RateOfFireCtrl : public Component {
public:
    FIELD(Text*, txtRateOfFire);
    FIELD(Object*, objContainer);

    static constexpr int MAX_RATE = 1849;  // the highest rate shown
    static inline int RateOfFire = 0;      // shots a minute
    static inline float LastFireTime = 0;  // by the scene's clock

    // A shot of a burst: when, and the rate of the burst so far.
    static void OnFire(float lastFireTime, int rate_of_fire);

    void sceneStart() override;
    void physicsUpdate() override;
};
