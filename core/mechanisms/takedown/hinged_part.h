// A part that is hooked in or hinged at its front end. Its rear is lifted; then it is drawn off backwards, if
// it comes off at all.
#pragma once

#include "core/mechanisms/levers/selector.h"
#include "core/parts/detail_detachable.h"

// A weapon adds to the table what holds it down, what the lifted part does by itself, and its steps.
class HingedPart : public DetailDetachable {
public:
    enum Phase { closed, lifted, comingOff };

    FIELD(Object*, AttachedBounds);  // from its hook to where it comes off, if it does
    // Closed at `toAngle`, lifted at `fromAngle`.
    FIELD(Vec3, blockedAngle);  // its play while it is held down
    FIELD(Vec3, detachedAngle, 0.0f);
    // Let go on its way off it slides back so fast, in units for each second; less where it is pushed off.
    // One that a hand has drawn a quarter off comes off.
    FIELD(float, homeSpeed, 1.0f);
    FIELD(const Clip*, soundIn1, nullptr);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2, nullptr);

    bool comesOff() const { return !staysOn; }
    // One that stays on counts as off while it is lifted.
    bool isOffIn(int phase) const override { return phase == (comesOff() ? loose : lifted); }
    void onAllDetach() override;

protected:
    void describe(Legs& legs) override;
};

// It hangs on a pin, and something else holds its other end: the grip of a rifle. Let go there it swings
// down, and slides off when the pin is out.
class HungHousing : public HingedPart {
public:
    RULE(Condition, isLetGo, never);
    RULE(Question, isPinned, never);

    // Whether the pin meets its hole.
    bool isAtItsPin() const;

protected:
    void describe(Legs& legs) override;
};

// Gas tube: it is lifted, and put back, only while the carrier with its piston is out.
class GasTube : public HingedPart {
public:
    FIELD(DetailDetachable*, boltCarrier);
    FIELD(LockLever*, lever, nullptr);  // must be open as well

protected:
    void describe(Legs& legs) override;
};
