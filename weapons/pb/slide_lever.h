// The recoil spring lies in the grip, and pushes the slide by this lever.
#pragma once

#include "core/parts/detail_detachable.h"
#include "core/parts/part_of.h"

class PBGameCtrl;

// While a finger holds it, it lifts itself off its pin;
// then it is drawn down out of the slide. Let go on the way it goes back.
class pbSlidePusher : public PartOf<PBGameCtrl, DetailDetachable> {
public:
    enum Phase { seated, halfOut };

    FIELD(Object*, AttachedBounds);     // on its pin, and off it
    FIELD(Object*, PreAttachedBounds);  // from there out of the slide
    FIELD(Object*, tipPoint);           // its own end,
    FIELD(Object*, LookToPoint);        // which follows this point of the slide
    FIELD(float, slideMark, kShare);  // there the slide waits while it is half out, as a share of its travel
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
