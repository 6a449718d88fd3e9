// The game of the MP 40 submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/rail_part.h"

// A knob under the frame: out of the receiver's way it stands turned aside.
class mp40ReceiverLock : public LockLever {
public:
    // Something else pushes it shut: nothing is heard, and no step is done by that.
    void close() { beginOn(locked); }
};

// Set free, it is turned about the bore, from `fromAngle` to `toAngle`, and drawn off the frame to the front.
class mp40Receiver : public DetailDetachable {
public:
    enum Phase { closed, turning, sliding };

    FIELD(Object*, AttachedBounds);        // from its seat to where it comes off
    RULE(Question, pushedWhen, toBeSaid);  // the recoil spring is in it, and pushes it off the frame

    FIELD(const Clip*, soundUnlock);
    FIELD(const Clip*, soundLock);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

protected:
    void describe(Legs& legs) override;
};

// It leaves the loose receiver at the rear.
class mp40Bolt : public OpenBolt {
public:
    enum Phase { takingOut = inNotch + 1 };

    FIELD(Object*, TakeOutBounds);  // from closed to where it comes out
    FIELD(mp40Receiver*, receiver);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    // A hand reaches the spring in it.
    bool standsOutAtRear() const;

protected:
    void describe(Legs& legs) override;
};

class mp40GameCtrl : public GameController {
public:
    FIELD(BoxMagazine*, magazineObj);
    FIELD(OpenBoltTrigger*, triggerObj);
    FIELD(mp40ReceiverLock*, receiverLockObj);
    FIELD(mp40Receiver*, receiverObj);
    FIELD(mp40Bolt*, boltObj);
    PART(RailPart*, recoilObj, "recoilSpring");

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
