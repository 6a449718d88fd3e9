// A bolt head that two rollers lock, and that comes out of its carrier when that is off the weapon.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "engine/base/curve.h"

// The first part of the carrier's travel draws the rollers in. In a loose carrier the head turns free as long
// as a finger holds it, and is then drawn off forwards.
class RollerBolt : public DetailDetachable {
public:
    enum Phase { inside, comingOut };

    FIELD(Slide*, boltCarrier);
    FIELD(Object*, LockedBounds);    // in the carrier, from locked to unlocked
    FIELD(Object*, AttachedBounds);  // from there out of the carrier
    // Its way on `LockedBounds`, by how far the carrier has unlocked it; and that of the rollers, by its own.
    FIELD(Curve, curveLocked, Curve({{0, 0}, {1, 1}}), kShare);
    FIELD(Curve, curveRoller, Curve({{0, 0}, {1, 1}}), kShare);
    // Each on its path from locked to drawn in, if it has any.
    FIELD(std::vector<DetailController*>, rollers, std::vector<DetailController*>());
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    const DetailController* movesAfter() const override { return boltCarrier; }

    // How far it is unlocked, from 0 to 1. A weapon may say more: without a barrel nothing locks it.
    RULE(std::function<float()>, getUnlocked, [this] { return boltCarrier->getUnlockedPercent(); });

protected:
    void describe(Legs& legs) override;
    void afterOnStart() override;
    void afterOnUpdate() override;
};
