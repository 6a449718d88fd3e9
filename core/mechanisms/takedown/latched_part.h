// A part that is pushed in along its rail until it latches, and the button that frees it again.
#pragma once

#include "core/parts/detail_detachable.h"
#include "core/parts/detail_fixed.h"

// A weapon may add conditions to the table:
//   gripObj->way().also(unlatched, latched).when(in(recoilObj));
class LatchedPart : public DetailDetachable {
public:
    enum Phase { latched, unlatched };

    FIELD(Object*, AttachedBounds);  // from its seat to where it leaves the rail
    // So far it comes out at once when it is freed, as a share of that way: with a longer one it comes
    // farther.
    FIELD(float, unlatchedAt, 0.25f, kShare);
    FIELD(Vec3, tippedAngle, kNoAngle);  // on its way out it tips from `fromAngle` to this one
    FIELD(const Clip*, soundClipIn1);
    FIELD(const Clip*, soundClipIn2);
    FIELD(const Clip*, soundClipOut1);
    FIELD(const Clip*, soundClipOut2);

    bool isLatched() const { return AttachedPhase == latched; }
    // It comes a little way out of its seat.
    void Unlatch() { way().take(unlatched); }
    bool isTakenBy(const DetailController& hold) const override;

protected:
    void describe(Legs& legs) override;
    // Nearer to its place than that it latches again.
    float latchedBelow() const { return 0.8f * unlatchedAt; }
};

// One on a hinge in place of a rail. It turns from `fromAngle`, shut, to `toAngle`, and is off as soon as it
// stands fully open.
class SwungPart : public LatchedPart {
public:
    FIELD(Vec3, pushedOpen, Z);             // the way that a hand pushes it, along an axis of its parent
    FIELD(float, fallsShut, 0.0f, kFrom0);  // let go it does so, in degrees for each second; 0 where it stays

protected:
    void describe(Legs& legs) override;
};

// One on lugs, as a barrel is: it turns about the bore from `fromAngle` to `toAngle` before it slides out.
// The button turns it out of its lock, and there it stays until a hand turns it on, or back.
class LuggedPart : public LatchedPart {
public:
    static constexpr int onRail = unlatched + 1;

protected:
    void describe(Legs& legs) override;
};

// Pressed, it frees its part and hands the finger over to it; a captive screw does so once it has worked
// itself out. A latched part then comes out of its seat, and keeps the button in until it latches again, or
// is off. Any other part can't be taken hold of in its place without the button, and tells in its own table
// where it goes: the button stays in until it has been drawn, or something else is touched.
class ReleaseButton : public DetailFixed {
public:
    enum State { out, pressed };

    ReleaseButton() { needs({"moveBoundsObj"}); }  // from its place at rest to where it is pressed in

    FIELD(DetailController*, part);
    FIELD(bool, freesAtTouch, false);        // a latched part; else the hand must also draw at that
    FIELD(bool, pushesOut, false);           // ... or only hold this, as an ejector
    FIELD(float, speed, 0.3f, kAbove0);      // units for each second
    FIELD(Vec3, screwedAngle, kNoAngle);     // a screw turns from `fromAngle` to this one on its way out
    FIELD(const Clip*, soundPush, nullptr);  // also when it gives only a little
    FIELD(bool, staysLocked, false);         // until it is pressed itself, however a hand draws at the part

    // Where the part is caught; its home, where nothing else is said.
    RULE(Condition, isCaught);

    DetailController* handsOnTo() const override { return latchedPart() ? nullptr : part; }
    bool isCatch() const override { return true; }
    bool givesToPull() const override { return !staysLocked; }
    const DetailController* frees(int leg) const override { return leg == pressed ? part : nullptr; }
    bool hasFreed(int leg) const override { return leg == pressed && !isCaught(); }

protected:
    void describe(Legs& legs) override;
    void afterOnStart() override;
    void afterOnUpdate() override;

private:
    LatchedPart* latchedPart() const { return dynamic_cast<LatchedPart*>(part); }
    // A finger has gone on to something else.
    bool isLeft() const;

    bool isSpent = false;  // the part has been pushed home against it: only a new press frees that
    const DetailController* heldBeside = nullptr;  // by the other finger, since before it was pressed
};
