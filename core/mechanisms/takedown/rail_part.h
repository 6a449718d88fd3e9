// The two commonest ways on and off a weapon: along a rail, and as a pin or screw that works itself out while
// a finger holds it. What else must hold is told in the weapon's tables:
//   boltLockObj->goesOn().when(in(boltObj));
#pragma once

#include "core/parts/detail_detachable.h"

class RailPart : public DetailDetachable {
public:
    enum Phase { inside };  // anywhere on its rail

    FIELD(Object*, AttachedBounds);  // from its seat to where it comes off
    // Let go on the rail it slides home so fast, in units for each second,
    FIELD(float, homeSpeed, 1.0f, kFrom0);
    FIELD(float, slipsOffFrom, 1.0f, kShare);  // or off, where it is further out than that
    FIELD(Vec3, tippedAngle, kNoAngle);        // on its way out it tips from `fromAngle` to this one
    FIELD(const Clip*, soundIn);               // onto the rail,
    FIELD(const Clip*, soundSeat, nullptr);    // home,
    FIELD(const Clip*, soundUnseat, nullptr);  // out of its seat,
    FIELD(const Clip*, soundOut);              // and off

protected:
    void describe(Legs& legs) override;
};

// Under a spring: without the part that presses it in it stands out of its seat, where a hand finds it.
class PressedInPart : public RailPart {
public:
    FIELD(DetailDetachable*, pressedInBy);
    FIELD(float, standsOut, kShare);  // that share of its rail

protected:
    void describe(Legs& legs) override;
};

// Its phase is the number of the hole in which it sits. Let go on its way it goes back in.
class WorkingPin : public DetailDetachable {
public:
    // From its seat to where it comes off; one for each hole that it fits.
    FIELD(std::vector<Object*>, AttachedBounds);
    FIELD(int, hole, 0, kFrom0);  // where it sits when a game begins
    // The others that fit the same holes: each takes one.
    FIELD(std::vector<WorkingPin*>, others, std::vector<WorkingPin*>());
    FIELD(Vec3, screwedAngle, kNoAngle);  // a screw turns from `fromAngle` to this one on its way out
    FIELD(float, speed, 0.1f, kAbove0);   // units for each second
    // The hand that has taken it out carries it so far from all holes, in widths of the screen, before one
    // catches it again: holes may lie close together.
    FIELD(float, canAttachDistance, 0.0f, kFrom0);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    void onAllAttach() override;
    const DetailController* namesakeOn(int leg) const override;
    // As good as off the weapon is one that sits in a hole of a part which lies off that, as a stock does.
    bool isAsGoodAsOn(int leg) const override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    // The other one that sits there when a game begins.
    WorkingPin* pinOf(int number) const;
    // They all look the same: in a tutorial, which tells them apart by their holes, the one that goes in
    // there is the one that belongs there. That one lay on the table, and this one lies in its place from now
    // on.
    void passForThatOf(int number);

    bool isJustOut = false;  // in the hand that has drawn it out, or does so
};
