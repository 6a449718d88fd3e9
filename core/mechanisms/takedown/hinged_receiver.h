// A receiver that hinges open, held by whatever the weapon says: a pin, a latch. Where its hinge is a pin, it
// comes off when that is out.
#pragma once

#include "core/parts/detail_detachable.h"
#include "core/parts/detail_fixed.h"

// A touch pushes it out, the next one in again.
class TakeDownPin : public DetailFixed {
public:
    enum State { closed, open };

    TakeDownPin() { needs({"moveBoundsObj"}); }  // from where it is in to where it is out
    bool isPressed() const override { return true; }

    FIELD(bool, isOutAtStart, false);  // when a game begins with the weapon taken apart
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

protected:
    void describe(Legs& legs) override;
    void afterOnAllDetach() override;
};

// It turns from `fromAngle`, closed, to `toAngle`, about whatever axis that takes. A game begins with it
// closed, or hanging open. A weapon adds its steps and conditions to the table.
class HingedReceiver : public DetailDetachable {
public:
    enum Phase { closed, open, slidingOff };

    FIELD(Object*, AttachedBounds, nullptr);  // from the hinge to where it comes off, if it does
    FIELD(Vec3, blockedAngle);                // how far it rocks while it is closed
    FIELD(Vec3, preOpenedAngle);              // open, it closes on reaching this one
    FIELD(Vec3, restAngle, kNoAngle);         // only so far it swings open by itself; a hand opens it further
    FIELD(Vec3, stopAngle, kNoAngle);  // ... and can't be closed past this one while something sticks out
    FIELD(float, swingSpeed, 45, kAbove0);  // degrees for each second
    FIELD(TakeDownPin*, pinBackObj, nullptr);
    FIELD(TakeDownPin*, pinFrontObj, nullptr);
    FIELD(bool, isOffAtStart, false);  // when a game begins with the weapon taken apart
    FIELD(const Clip*, soundClose);
    FIELD(const Clip*, soundOpen);
    FIELD(const Clip*, soundIn, nullptr);
    FIELD(const Clip*, soundOut, nullptr);

    // While that holds it swings open by itself.
    RULE(Question, swingsOpen);
    // Something sticks out, and stops it.
    RULE(Condition, stopsWhen, never);

    bool isClosed() const { return foundIn() == closed; }
    // Whether something can be put in or taken out through its opening now.
    bool givesWay() const { return !isClosed() && !touchedDown; }
    // What sticks out keeps it from closing any further.
    bool isStopped() const;
    // It is off, or open beyond its stop.
    bool isBeyondStop() const;

    void onAllDetach() override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    float stopAt = 0;  // as a share of its swing
    bool hasSwung = false;
};
