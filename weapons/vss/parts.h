// The striker of the VSS. It lies in the receiver behind the bolt carrier, which draws it back over the sear.
#pragma once

#include "core/mechanisms/fire_control/striker.h"

// Drawn all the way back it can be lifted out.
class vssStriker : public Striker {
public:
    enum Phase { inside, comingOut };

    FIELD(Object*, PreAttachedBounds);  // from its rearmost place up out of the receiver

protected:
    void describe(Legs& legs) override;
};
