// What closes the receiver and the gas system, and what the rifle carries along: the receiver cover, the gas
// tube and its lever, the cleaning rod, the cleaning kit in the butt, and the bayonet.
#pragma once

#include "core/mechanisms/hinged_part.h"
#include "core/mechanisms/selector.h"
#include "core/parts/part_of.h"

class AKGameController;

// Held shut by the rear end of the recoil spring.
class akCover : public PartOf<AKGameController, HingedPart> {
protected:
    void describe(Legs& legs) override;
};

class akGasTube : public PartOf<AKGameController, HingedPart> {
protected:
    void describe(Legs& legs) override;
};

using akGasTubeLock = LockLever;

class akRamrod : public PartOf<AKGameController, DetailDetachable> {
public:
    enum Phase { seated, drawn };

    FIELD(Object*, AttachedBounds);
    FIELD(Object*, DetachedBounds);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
};

// Pressed in through the trap in the butt plate, it is let go by the trap and comes out on its spring.
class akPenal : public PartOf<AKGameController, DetailDetachable> {
public:
    enum Phase { seated, comingOut };

    FIELD(Object*, AttachedBounds);     // from its seat to where it is pressed in
    FIELD(Object*, PreAttachedBounds);  // from there out of the butt
    FIELD(Object*, DetachedBounds);
    FIELD(DetailController*, SpringObj);  // the end of the spring behind it
    FIELD(DetailController*, LockObj);    // the trap
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

class akBayonet : public PartOf<AKGameController, DetailDetachable> {
public:
    enum Phase { fitted };

    FIELD(Object*, AttachedBounds);
    FIELD(Object*, DetachedBounds);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    void onAllAttach() override { onAllDetach(); }  // no game begins with it on

protected:
    void describe(Legs& legs) override;
};
