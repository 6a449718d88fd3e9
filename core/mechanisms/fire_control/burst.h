// The ratchet of a weapon that fires short bursts: it counts the strokes of the bolt carrier, and holds the
// hammer when a burst is through.
#pragma once

#include "core/mechanisms/fire_control/fire_group.h"

// It turns from `fromAngle` to `toAngle` as it counts.
class Burst : public DetailFixed, public Sear {
public:
    FIELD(int, rounds, 2, Range{2});
    FIELD(bool, countsSingleFire, false);      // single fire is a burst of one; else it has a sear of its own
    FIELD(float, releasedPull, 0.4f, kShare);  // a trigger that is let out below that begins a new burst
    static constexpr float countedTravel = 0.6f;  // how far the carrier opens in a stroke that counts
    FIELD(HookedTrigger*, trigger);
    PART(Slide*, carrier, "boltCarrier");
    FIELD(FireMode*, selector);
    FIELD(const Clip*, soundCount, nullptr);

    bool isHolding() const override { return wanted() > 0 && counted >= wanted(); }

    void check(const Complaint& report) override;

protected:
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    // The rounds of a burst as the selector stands; 0 when it does not limit them.
    int wanted() const;

    int counted = 0;
    bool isBack = false;  // this stroke has been counted
};
