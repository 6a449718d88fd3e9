// A part that is hooked in at its front end: its rear is lifted, then it is drawn off backwards.
#pragma once

#include "core/parts/detail_detachable.h"

// A weapon adds to the table what holds it down, what the lifted part does by itself, and its steps.
class HingedPart : public DetailDetachable {
public:
    enum Phase { closed, lifted, comingOff };

    FIELD(Object*, AttachedBounds);  // from its hook to where it comes off
    FIELD(Object*, DetachedBounds);
    // Closed at `toAngle`, lifted at `fromAngle`.
    FIELD(Vec3, blockedAngle);  // its play while it is held down
    FIELD(Vec3, detachedAngle);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
};
