// What only the PP-91 has: the selector that is also the pin of the trigger group, and its cover.
#pragma once

#include "core/mechanisms/fire_control/selector.h"
#include "core/mechanisms/takedown/latched_part.h"

// Turned beyond automatic it can be drawn out. The fire control goes by where it stands.
class pp91Selector : public DetailDetachable, public FireMode {
public:
    static constexpr int comingOut = burst + 1;

    FIELD(Object*, AttachedBounds);  // from its seat out of the receiver
    FIELD(Vec3, safeAngle);
    FIELD(Vec3, singleAngle);
    FIELD(Vec3, autoAngle);
    FIELD(Vec3, blockedAngle);  // as far towards safe as a half open bolt lets it go
    FIELD(const Clip*, soundToggle);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    Condition isCovered;    // nothing lets it go beyond automatic
    Condition isBoltInWay;  // ... or on safe

    // Without it nothing keeps the trigger from firing.
    int fireMode() const override { return isTurned() ? AttachedPhase : single; }

    void onAllAttach() override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    bool isTurned() const { return AttachedPhase != loose && AttachedPhase != comingOut; }

    Vec3 least{0};  // how far it can be turned now
    Vec3 most{0};
    Vec3 halfToSafe{0};  // between its places
    Vec3 halfToAutomatic{0};
};

// Its catch lets it up. It swings about its front end, falls shut when it is let go, and is off as soon as it
// stands fully open.
class pp91Cover : public LatchedPart {
protected:
    void describe(Legs& legs) override;
};
