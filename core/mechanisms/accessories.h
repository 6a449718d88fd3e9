// What can be exchanged on a weapon: muzzle devices and sights. One of two is on; the other one goes on only
// when that has come off.
#pragma once

#include "core/parts/detail_detachable.h"

class Accessory : public DetailDetachable {
public:
    FIELD(Object*, AttachedBounds);  // from its place to where it comes off
    FIELD(Object*, DetachedBounds);
    FIELD(Accessory*, other);
    FIELD(bool, isOnAtStart);  // of every game
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    bool isOn() const { return AttachedPhase != loose; }

    void onAllDetach() override;
    void onAllAttach() override { onAllDetach(); }
};

// Screws itself off while a finger holds it, and home again when it is let go.
class MuzzleDevice : public Accessory {
protected:
    void describe(Legs& legs) override;
};

// Clamped on a rail by screws, which loosen while a finger holds it. It slides along the rail, and a quick
// push takes it off.
class RailSight : public Accessory {
public:
    FIELD(std::vector<DetailController*>, screws);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
