// What only the PP-91 has: its cover.
#pragma once

#include "core/mechanisms/takedown/latched_part.h"

// Its catch lets it up. It swings about its front end, falls shut when it is let go, and is off as soon as it
// stands fully open.
class pp91Cover : public LatchedPart {
protected:
    void describe(Legs& legs) override;
};
