// A barrel that stands loose in the front of its receiver, under a nut or sleeve that is screwed on over it.
#pragma once

#include "core/parts/detail_detachable.h"

class ScrewedBarrel : public DetailDetachable {
public:
    enum Phase { seated, unseated };

    FIELD(Object*, AttachedBounds);  // from its seat out of the receiver
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    // A closing bolt shoves it a little way out of its seat.
    void PushBySlide() {
        if (AttachedPhase == seated) way().take(unseated);
    }

protected:
    void describe(Legs& legs) override;
};
