// What can be exchanged on a weapon: muzzle devices and sights. Of two that share a place the other one goes
// on only when the first has come off.
#pragma once

#include "core/parts/detail_detachable.h"

class Accessory : public DetailDetachable {
public:
    FIELD(Object*, AttachedBounds);     // from its place to where it comes off
    FIELD(Accessory*, other, nullptr);  // its rival for the same place
    FIELD(bool, isOnAtStart);           // of every game,
    FIELD(bool, isStrippedOff, false);  // but for those that begin with the weapon taken apart
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    bool isOn() const { return !isOff(); }

    void onAllDetach() override;
    void onAllAttach() override;

private:
    void beginOnOrOff(bool startsOn);
};

// Screws itself off while a finger holds it, and home again when it is let go. A shot may throw off one that
// is not home; one that goes on over the barrel beyond its thread, only there.
class MuzzleDevice : public Accessory {
public:
    enum Phase { onThread, unscrewed };

    FIELD(Object*, SlideBounds, nullptr);  // on from its thread to where it comes off
    FIELD(bool, isSilencer, false);
    FIELD(bool, worksUnscrewed, true);   // on its way beyond the thread the shot goes through it, too
    FIELD(float, speed, 0.1f, kAbove0);  // on its thread, in units for each second

    bool isScrewedOn() const { return AttachedPhase == onThread; }
    // Whether the shot goes through it.
    bool isInWayOfShot() const { return worksUnscrewed ? isOn() : isScrewedOn(); }
    void onShot();

protected:
    void describe(Legs& legs) override;
};

// Clamped on a rail by screws, which loosen while a finger holds it. It slides along the rail, and a quick
// push away from the weapon takes it off; to a slow one it gives way a little, and springs back.
class RailSight : public Accessory {
public:
    FIELD(bool, isBelow, false);  // the rail is underneath, as for a front grip
    FIELD(std::vector<DetailController*>, screws);
    FIELD(const Clip*, soundScrew);  // as they are loosened, and tightened again

    bool comesOffWithAJerk() const override { return true; }
    void check(const Complaint& report) override;
    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;
    void onTouchUp() override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    // The way off the rail, in the world.
    Vec3 away() const;

    float lifted = 0;  // that way
};

// Slides on along the side of a receiver, and is clamped there by a lever: a finger that holds it opens that
// first.
class ClampedSight : public Accessory {
public:
    enum Phase { clamped, onRail };

    PART(DetailController*, LockObj, "sightLever");  // the lever, from clamped to open

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    bool isLeverOpen() const;

    static constexpr float kHome = 0;
};

// Slides on along its path and snaps into its place: a bayonet, a grenade launcher, the pin of a stock.
class SnapOnPart : public Accessory {
public:
    FIELD(const Clip*, soundSeat, nullptr);    // it snaps in,
    FIELD(const Clip*, soundUnseat, nullptr);  // and is drawn out

protected:
    void describe(Legs& legs) override;
};
