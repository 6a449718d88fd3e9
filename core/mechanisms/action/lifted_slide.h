// A slide, or the bolt of a submachine gun, that is drawn right back and taken out of the weapon there.
#pragma once

#include "core/mechanisms/action/slide.h"

// A weapon tells what must be out of its way:
//   slideObj->way().also(LiftedSlide::inside, LiftedSlide::lifting).when(off(coverObj));
class LiftedSlide : public Slide {
public:
    enum Phase { inside, lifting };

    FIELD(Object*, LiftBounds);  // from the rear stop out of the weapon
    FIELD(Object*, DetachedBounds);
    FIELD(bool, leavesBackwards, false);  // drawn on backwards it comes out; else it is lifted
    FIELD(float, safeStop);               // how far it opens with the safety on, as a share of its travel
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
};
