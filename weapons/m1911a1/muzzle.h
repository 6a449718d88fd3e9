// What closes the muzzle of the M1911A1's slide: the bushing that holds the barrel, and the plug over the
// recoil spring, which the bushing keeps in.
#pragma once

#include "core/parts/detail_detachable.h"

class m1911RecoilPlug;

// Taken hold of, it presses the plug in and turns aside, and the plug springs out. With no spring left in the
// slide it turns further, and comes off.
class m1911BarrelBushing : public DetailDetachable {
public:
    enum Phase { locked, released, onRail };

    FIELD(Object*, AttachedBounds);  // from its seat to where it leaves the slide
    FIELD(Vec3, AttachedAngle);      // over the plug,
    FIELD(Vec3, ReleasedAngle);      // beside it,
    FIELD(Vec3, RemovingAngle);      // and free to come out
    FIELD(m1911RecoilPlug*, plug);
    FIELD(DetailDetachable*, recoil);  // the guide of the spring
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundLock);
    FIELD(const Clip*, soundRelease);

protected:
    void describe(Legs& legs) override;
};

// Pushed in far enough it locks the bushing over itself.
class m1911RecoilPlug : public DetailDetachable {
public:
    enum Phase { locked, released };

    FIELD(Object*, AttachedBounds);     // as far as it can be pressed in
    FIELD(Object*, PreAttachedBounds);  // off the spring, on whose guide it then rides
    FIELD(float, relaxedAt, kShare);    // so far out the spring pushes it, as a share of that way
    FIELD(m1911BarrelBushing*, bushing);
    FIELD(DetailDetachable*, recoil);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundLock);

    bool isPressedIn() const { return AttachedPhase == locked && way().progress() > 0.98f; }

protected:
    void describe(Legs& legs) override;
};
