// What leaves a receiver that is open at the rear: the bolt carrier, and the stock that closes it. A shot
// throws out both, with all that lies between them, when nothing holds the stock.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/parts/detail_detachable.h"

// Held by pins, or whatever the weapon says. It closes the receiver: a stock, or a recoil spring on its
// plate.
class DrawnStock : public DetailDetachable {
public:
    enum Phase { seated, comingOff };

    FIELD(Object*, AttachedBounds);  // from its seat to where it comes off
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    // Let go on its way it slides home so fast, in units for each second; 0 where it stays.
    FIELD(float, homeSpeed, 0.0f, kFrom0);
    FIELD(bool, leavesAtOnce, false);  // the shot that finds it loose in its seat throws it right off

    // A spring behind it drives it out of its seat as soon as nothing holds it.
    RULE(Question, isPushedOut, never);
    // What holds it in its seat.
    RULE(Question, isPinned, never);

    // A shot has driven the carrier against it.
    void onShot();

protected:
    void describe(Legs& legs) override;
};

// The recoil spring of such a weapon, behind the carrier. The stock presses it in; without that it comes out
// a little way by itself.
class DrawnSpring : public DetailDetachable {
public:
    enum Phase { inside };

    FIELD(Object*, AttachedBounds);
    FIELD(float, relaxed, kShare);  // how far it comes out by itself, as a share of its way
    FIELD(Object*, stockPusher);    // riding on the stock
    FIELD(DrawnStock*, stock);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

class ThrownCarrier : public Slide {
public:
    enum Phase { inside, comingOut };

    FIELD(Object*, PreAttachedBounds);  // from the rear stop out of the receiver
    FIELD(DrawnStock*, stock);
    // What lies between the two, and is thrown out ahead of the carrier.
    FIELD(DetailDetachable*, recoilSpring, nullptr);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    // What must hold for it to leave the weapon, or to go back in.
    RULE(Condition, canLeave);

protected:
    void describe(Legs& legs) override;
    void endRecoil() override;
};
