// The wire stock of the MAC-11: it locks pushed in and drawn out, and comes off beyond that.
#pragma once

#include "core/mechanisms/touch_point.h"
#include "core/parts/detail_detachable.h"
#include "core/parts/detail_fixed.h"

class mac11Stock : public DetailDetachable {
public:
    enum Phase { drawnOut, pushedIn, sliding, comingOff };

    FIELD(Object*, PushBounds);  // from pushed in to drawn out,
    FIELD(Object*, DrawBounds);  // and on from there to where it comes off
    FIELD(Object*, DetachedBounds);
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

// The button that frees it. Pressed in, it hands the finger over.
class mac11StockLock : public DetailFixed, public HoldOnOther {
public:
    enum State { out, pressed };

    mac11StockLock() { needs({"moveBoundsObj"}); }  // from its rest to where it is pressed in

    FIELD(mac11Stock*, stock);

    DetailController* other() const override { return stock; }

protected:
    void describe(Legs& legs) override;
};
