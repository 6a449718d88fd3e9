// What makes the pistol silent: the pierced barrel carries a roll of wire mesh between two rings, in a tube
// that catches the gas, and before that the silencer. All of it comes off forward.
#pragma once

#include "core/mechanisms/rail_part.h"
#include "core/parts/part_of.h"

class PBGameCtrl;

// It is turned free while a finger holds it, then slides off. Let go in its seat it locks again.
class pbBayonet : public PartOf<PBGameCtrl, DetailDetachable> {
public:
    enum Phase { locked, onRail };

    FIELD(Object*, AttachedBounds);
    FIELD(Object*, DetachedBounds);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);  // taken hold of,
    FIELD(const Clip*, soundOut2);  // turned free,
    FIELD(const Clip*, soundOut3);  // and off

    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;

protected:
    void describe(Legs& legs) override;
};

class pbSilencer : public pbBayonet {
public:
    FIELD(float, blowOffSpeed, 4);  // units for each second

    bool isDetachingByFire = false;

    // A shot blows it off unless it is locked.
    void DetachByFire() { isDetachingByFire = AttachedPhase == onRail; }

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { isDetachingByFire = false; }
    void afterOnAllDetach() override { isDetachingByFire = false; }
};

// It goes on and off only with the trigger guard open.
class pbGasTube : public pbBayonet {
protected:
    void describe(Legs& legs) override;
};

using pbSleeve = RailPart;  // the mesh and its rings
