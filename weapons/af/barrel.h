// The barrel of the Fedorov: it recoils with the bolt, and stays on a stop until that comes forward again.
#pragma once

#include "core/mechanisms/action/locking_flap.h"

// A lock on each side holds the two together. Without them a hand can move it, and draw it out forwards, but
// not from its stop.
class afBarrel : public DetailDetachable {
public:
    enum Phase { seated, leaving };

    FIELD(Object*, LockedBounds);    // its recoil, from its seat to its stop
    FIELD(Object*, AttachedBounds);  // from its seat out of the receiver
    PART(Slide*, slide, "bolt");
    FIELD(float, lockedTravel, kShare);  // so far it goes back with the bolt, as a share of that one's travel
    PART(LockingFlap*, lock, "rightLock");
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundCaught);
    FIELD(const Clip*, soundReleased);

    // On its stop, or it would be with the bolt where that is foretold to be.
    bool isBack() const;

    const DetailController* movesAfter() const override { return slide; }

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { isOnStop = false; }
    void afterOnAllDetach() override { isOnStop = false; }
    void onCheckState() override;

private:
    bool isLed() const;
    // How far the bolt has drawn it, or would have.
    float drawn() const;
    // A closed bolt keeps its stop open.
    bool canBeCaught() const;

    bool isOnStop = false;
    bool isPutOn = false;
    bool isThrustIn = false;  // a hand has put it on and let it go on the way: it runs on to its stop
};
