// What is the Lee-Enfield's own in its bolt: the head, which lets the bolt out of the rifle and is unscrewed
// from it, and the cocking piece, which a hand may draw back.
#pragma once

#include "core/mechanisms/action/turn_bolt.h"
#include "core/mechanisms/fire_control/striker.h"

// It runs on a rail. Where the bolt has been drawn right back, it can be turned up out of that.
class smleBoltHead : public DetailDetachable {
public:
    enum Phase { onRail, turnedUp, unscrewing };

    // On its rail it lies at `fromAngle`, turned up at `toAngle`.
    FIELD(Object*, AttachedBounds);  // from its seat out of the bolt's thread
    FIELD(Vec3, DetachedAngle);      // at the end of the thread
    FIELD(TurnBolt*, bolt);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundOpen);
    FIELD(const Clip*, soundClose);

    // The bolt stands where its way out begins.
    bool isAtWayOut() const;

protected:
    void describe(Legs& legs) override;
};

class smleBoltHammer : public Striker {
public:
    // It never leaves the bolt.
    void onAllDetach() override { onAllAttach(); }

protected:
    void describe(Legs& legs) override { workLeg(legs); }
};

// Half cocked, the piece locks it: its handle goes up again once that has been drawn on.
class smleBolt : public TurnBolt {
public:
    FIELD(Striker*, cockingPiece);

    std::optional<ClipMove> broughtIntoReachBy() const override;
};

// The first notch of the cocking piece also holds the trigger. One that has gone forward keeps the sear down,
// and with it the trigger back, until it is drawn again.
class smleTrigger : public Trigger {
public:
    FIELD(Vec3, angleState1Block);  // so far it goes in the first notch
    FIELD(Vec3, firedAngle);        // and there it rests without any
    FIELD(Striker*, cockingPiece);

protected:
    Vec3 restAngle() const override;
    Vec3 limitAngle() const override { return cockingPiece->isHalfCocked ? angleState1Block : fromAngle; }
};
