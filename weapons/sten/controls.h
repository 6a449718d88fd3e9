// What only the Sten has: a magazine housing that turns about the receiver, and two spare stocks.
#pragma once

#include "core/mechanisms/takedown/latched_part.h"
#include "core/parts/detail_fixed.h"

// Turned down, from `fromAngle` to `toAngle`, it closes the ejection port. It then takes no magazine.
class stenMagReceiver : public DetailFixed {
public:
    enum State { locked, turned };

    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

protected:
    void describe(Legs& legs) override;
};

class stenStock : public LatchedPart {
public:
    FIELD(bool, isSpare, false);  // it lies beside the weapon when a game begins

    void onAllAttach() override;
};
