// A bolt carrier that is lifted out of the receiver, under a cover that is drawn off to the rear.
#pragma once

#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/thrown_carrier.h"

// A shot throws out a cover that nothing holds.
class CoveredSlide : public LiftedSlide {
public:
    FIELD(DrawnStock*, cover);
    FIELD(float, coverStop, 1.0f, kShare);       // the cover stops it there, as a share of its travel
    FIELD(DrawnSpring*, recoilSpring, nullptr);  // if it is thrown out with the cover

protected:
    void describe(Legs& legs) override;
    void endRecoil() override;
};
