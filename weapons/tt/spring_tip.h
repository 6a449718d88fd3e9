// The free end of the TT's recoil spring.
#pragma once

#include "core/mechanisms/takedown/push_rod.h"
#include "core/mechanisms/takedown/turned_part.h"

// The bushing holds it back. Without that a finger can squeeze the spring, until it slips away.
class ttSpringTip : public PushRod {
public:
    FIELD(Object*, pusher);         // of the slide: where the bushing holds it
    FIELD(float, slipsAt, kShare);  // as a share of its path
    FIELD(TurnedPart*, bushing);
    FIELD(DetailDetachable*, recoil);  // the guide, which carries the spring

    // The bushing presses it in as the guide comes home.
    Vec3 leftBehindOn(int leg, float fraction) const override;

protected:
    void afterOnUpdate() override;
};
