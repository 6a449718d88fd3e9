// A fire selector that is also the pin of the trigger group: turned beyond its places it can be drawn out.
#pragma once

#include "core/mechanisms/fire_control/fire_selector.h"
#include "core/parts/detail_detachable.h"

// At each place it clicks in, out of the finger's hold; one that goes on takes it further, and so does a
// click. It comes out at `fromAngle`; beyond its last place it ends at `toAngle`. Of its places it has those
// whose angles are given. A game with the assembled weapon begins with it at the one next to its way out.
class PinSelector : public DetailDetachable, public FireMode {
public:
    static constexpr int comingOut = burst + 1;

    FIELD(Object*, AttachedBounds);  // from its seat out of the receiver
    FIELD(Vec3, safeAngle);
    FIELD(Vec3, singleAngle);
    FIELD(Vec3, autoAngle, kNoAngle);
    FIELD(Vec3, blockedAngle);  // as far towards safe as a half open bolt lets it go
    FIELD(const Clip*, soundToggle);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    RULE(Condition, isCovered, toBeSaid);  // nothing lets it go beyond its places
    RULE(Condition, isBoltInWay, never);   // ... or on safe

    // Without it nothing keeps the trigger from firing.
    int fireMode() const override { return isTurned() ? AttachedPhase : single; }

    std::string heldUp() const override { return limits.told(); }
    int stopsOnWayTo(int leg) const override { return rests.hindrances(limits, way().current().number, leg); }
    void onAllAttach() override;
    void onTouch(Vec3 touch_position) override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    bool isTurned() const { return !isOff() && AttachedPhase != comingOut; }

    TurnLimits limits;
    Rests rests;      // from that next to its way out on
    Vec3 halfOut{0};  // between that and its way out
};
