// The wire stock of the MAC-11: it locks pushed in and drawn out, and comes off beyond that.
#pragma once

#include "core/parts/detail_detachable.h"

class mac11Stock : public DetailDetachable {
public:
    enum Phase { drawnOut, pushedIn, sliding, comingOff };

    FIELD(Object*, PushBounds);  // from pushed in to drawn out,
    FIELD(Object*, DrawBounds);  // and on from there to where it comes off
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundLock);

    bool isLocked() const { return AttachedPhase == drawnOut || AttachedPhase == pushedIn; }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    // Set free from the outer place it isn't caught there again before it has been moved away, or let go.
    bool canLock = true;
};
