// What submachine guns have in common whose receiver hinges open for the bolt to be lifted out: that bolt,
// the steps, and what the parts have to do with each other.
#pragma once

#include <array>

#include "core/game/game_controller.h"
#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/rail_part.h"

// In the open receiver it is drawn back to where its handle can leave the slot, and lifted out there.
class LiftedBolt : public OpenBolt {
public:
    enum Phase { uncovered = inNotch + 1, lifting };

    FIELD(Object*, UncoveredBounds);  // from closed to where it can be lifted
    FIELD(Object*, LiftBounds);       // from there out of the receiver
    FIELD(bool, leavesUpwards, false);
    // Let go lower than this share of the way out, it falls in, else out.
    FIELD(float, fallsBackBelow, 0.0f, kShare);
    FIELD(HingedReceiver*, hingedHalf);    // what covers it
    FIELD(float, frontBlockedAt, kShare);  // how far it can be drawn back with the safety on: from closed,
    FIELD(float, rearBlockedAt, kShare);   // and from the sear; as shares of its travel
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    // Also over the magazine of an open receiver.
    bool isWorking() const override { return OpenBolt::isWorking() || AttachedPhase == uncovered; }

protected:
    void describe(Legs& legs) override;
};

class HingedSmgCtrl : public GameController {
public:
    FIELD(BoxMagazine*, magazineObj);
    FIELD(OpenBoltTrigger*, triggerObj);
    FIELD(SlidingSwitch*, safetyObj);
    FIELD(LiftedBolt*, boltObj);
    PART(RailPart*, recoilObj, "recoilSpring");

protected:
    // For `describe`, with the clips that show the steps in their order: magazine, bolt cocked, receiver
    // open, bolt, spring; and spring, bolt, receiver closed, magazine.
    void describeSteps(const std::array<const char*, 5>& detachingClips,
                       const std::array<const char*, 4>& attachingClips);
    // A closed half opens once its release is pressed.
    void describeAction(ReleaseButton* release);
};
