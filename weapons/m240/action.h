// What is the M240's own in its action: the operating rod, the return spring behind it, and the cartridge.
#pragma once

#include "core/mechanisms/action/open_bolt.h"
#include "core/mechanisms/feeding/belt.h"
#include "core/mechanisms/feeding/feed_cover.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"

// It is turned out of its latch and pulled out. Out of the latch it pushes itself out of the receiver.
class m240Recoil : public DetailDetachable {
public:
    enum Phase { latched, unlatched };

    FIELD(Object*, AttachedBounds);    // from its seat to where it comes off
    FIELD(Vec3, turnedAngle);          // out of its latch
    FIELD(float, pushSpeed, kAbove0);  // units for each second
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
};

// The operating rod. Nothing but the butt stops it at the rear: without that a shot drives the return spring
// out of its latch.
class m240Slide : public RearBolt {
public:
    FIELD(m240Recoil*, recoilSpring);
    FIELD(DetailDetachable*, butt);

protected:
    void endRecoil() override;
};

class m240BulletEmmiter : public FeedingEmmiter {
public:
    FIELD(Belt*, belt);
    FIELD(FeedCover*, cover);

    // Nothing holds the belt down under an open cover: the rod tears it off the tray.
    void OnMagazin() override;
};
