// The safety of the Type 38: the knob at the rear end of the bolt, which also keeps striker and mainspring in
// it.
#pragma once

#include "core/mechanisms/action/turn_bolt.h"
#include "core/mechanisms/fire_control/striker.h"
#include "core/parts/detail_detachable.h"

// Pushed in and turned it locks the cocked striker. On a bolt that is out it turns on, and comes off.
class arisaka38Safety : public DetailDetachable {
public:
    enum Phase { fire, toggling, safe, unlocking, comingOff };

    FIELD(Object*, AttachedBounds);  // from its place to where it is pushed in
    FIELD(Object*, RemoveBounds);    // from there off the bolt
    FIELD(Vec3, angleOnSafe);
    FIELD(Vec3, angleOnDetach);
    FIELD(TurnBolt*, bolt);
    FIELD(Striker*, striker);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);
    FIELD(const Clip*, soundOnFire);
    FIELD(const Clip*, soundOnSafe);

    // It holds striker and mainspring in the bolt.
    bool isOn() const { return AttachedPhase == fire || AttachedPhase == toggling || AttachedPhase == safe; }

protected:
    void describe(Legs& legs) override;
};
