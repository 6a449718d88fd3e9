// What a rifle carries along to be cleaned with: the rod under its barrel, and the case in its butt.
#pragma once

#include "core/parts/detail_detachable.h"

// It has a little play in its seat. Drawn well out it stays where it is let go.
class CleaningRod : public DetailDetachable {
public:
    enum Phase { seated, drawn };

    FIELD(Object*, AttachedBounds);
    static constexpr float play = 0.05f;  // as a share of its way
    static constexpr float nearlyIn = 0.12f;
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    bool isStowed() const override { return true; }

protected:
    void describe(Legs& legs) override;
};

// Case: pressed in through the trap in the butt plate, it is let go by the trap and comes out on its spring.
class CleaningKit : public DetailDetachable {
public:
    enum Phase { seated, comingOut };

    FIELD(Object*, AttachedBounds);            // from its seat to where it is pressed in
    FIELD(Object*, PreAttachedBounds);         // from there out of the butt
    PART(DetailController*, LockObj, "trap");  // the trap, from closed to open
    // The end of the butt, whose finger it gets while it is in there.
    PART(Object*, buttEnd, "buttEnd", nullptr);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    // Something pushes the trap in so far; it springs back, and the case with it.
    void jolt(float share);
    bool isStowed() const override { return true; }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
