// What is the Mosin's own of a bolt that comes apart into five pieces: the cocking piece, which is also the
// safety and the key to the others, and the firing pin that is screwed into it.
#pragma once

#include "core/mechanisms/action/turn_bolt.h"
#include "core/mechanisms/fire_control/striker.h"

// It works as the striker. Drawn back and turned on a closed bolt it is safe. On a bolt that is out it then
// turns free, and once the connector is off it unscrews itself from the firing pin while it is held.
class MosinBoltHammer : public Striker {
public:
    enum Phase { inside, presafety, safety, free, screw };

    FIELD(Object*, SafetyBounds);  // from where it is caught to where it can be turned
    FIELD(Object*, ScrewBounds);   // from its seat to the end of the thread
    FIELD(Vec3, safetyAngle);
    FIELD(Vec3, freeAngle);
    FIELD(Vec3, detachedAngle);  // at the end of the thread
    FIELD(TurnBolt*, bolt);
    FIELD(DetailDetachable*, connector);
    FIELD(DetailDetachable*, firingPin);
    FIELD(const Clip*, soundSafety);
    FIELD(const Clip*, soundUnsafety);
    FIELD(const Clip*, soundFree);
    FIELD(const Clip*, soundAttach);
    FIELD(const Clip*, soundScrew);

    // How far it takes the firing pin back, as a share of its way.
    float getPinPercent() const;

protected:
    void describe(Legs& legs) override;
};

// It goes with the cocking piece, and comes out of the bolt at the front, the mainspring on it.
class MosinBoltFirepin : public DetailDetachable {
public:
    enum Phase { inside, predetached };

    FIELD(Object*, AttachedBounds);     // as far as the cocking piece takes it back
    FIELD(Object*, PreDetachedBounds);  // from its seat out of the bolt
    FIELD(MosinBoltHammer*, cockingPiece);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

protected:
    void describe(Legs& legs) override;
};
