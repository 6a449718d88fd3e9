// A magazine within the weapon, which is filled from above; its floorplate, and the follower that comes off
// with it.
#pragma once

#include "core/mechanisms/feeding/cartridge_set.h"
#include "core/mechanisms/feeding/cartridge_source.h"
#include "core/parts/detail_detachable.h"
#include "core/parts/detail_fixed.h"

class BuiltInMagazine : public CartridgeSet, public CartridgeSource {
public:
    FIELD(DetailDetachable*, floorplate);
    FIELD(bool, holdsTop, false);  // the top cartridge stays under the lips, and feeds, without a floorplate

    const CartridgeSource* supply() const override { return this; }
    bool isInPlace() const override { return holdsTop || in(floorplate)(); }
    int count() const override { return ammo_size; }
    void take() override { RemoveOne(); }
    void giveBack() override { AddOne(); }
    int room() const override { return CartridgeSet::room(); }
    bool isTopOnLeft() const override { return CartridgeSet::isTopOnLeft(); }
    CartridgeSet* stack() override { return this; }
};

// Hooked in at one end: its other end swings open, then a hand slides it off. That of a loaded magazine is
// pushed as far by itself, unless it hangs on a hinge: there it always swings open, and stays. One that has
// no way off counts as off while it is open.
class HingedFloorplate : public DetailDetachable {
public:
    enum Phase { closed, swinging, open };

    // Closed at `fromAngle`, open at `toAngle`.
    FIELD(Object*, AttachedBounds0);           // as far as the swing takes its hook along
    FIELD(Object*, AttachedBounds1, nullptr);  // from there to where it comes off
    FIELD(Vec3, DetachedAngle, 0.0f);
    FIELD(bool, isHinged, false);
    PART(CartridgeSet*, MagazineBulletsObj, "cartridges");
    FIELD(const Clip*, soundIn1, nullptr);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2, nullptr);

    bool isOffIn(int phase) const override { return phase == (AttachedBounds1 ? loose : open); }
    void onAllDetach() override;

protected:
    void describe(Legs& legs) override;

private:
    Curve evenly{{{0, 0}, {1, 1}}};
};

// Rides on the floorplate and lies under the lowest cartridge, as steep as that. In an empty magazine it
// stands up in the way of the bolt, unless a finger presses it down.
class MagazineFollower : public DetailFixed {
public:
    MagazineFollower() { needs({"moveBoundsObj"}); }  // from its place in an empty magazine down

    FIELD(BuiltInMagazine*, magazine);
    FIELD(Object*, FollowerPusher);  // moves with the cartridges

    bool isBlockingBolt() const;

    void created() override;

protected:
    void afterOnAllAttach() override {}
    void afterOnUpdate() override;

private:
    Quat drawn = kNoRotation;
};
