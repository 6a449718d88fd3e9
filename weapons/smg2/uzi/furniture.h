// What only the Uzi has: its folding stock, the nut that holds the barrel, and a selector that slides.
#pragma once

#include "core/mechanisms/followers.h"
#include "core/mechanisms/selector.h"
#include "weapons/smg2/uzi/bolt.h"

// It folds under the receiver, from `fromAngle` to `toAngle`. It may also rest half open.
class uziStock : public DetailFixed {
public:
    enum State { folded, between, unfolded };

    FIELD(Vec3, halfAngle);
    FIELD(const Clip*, soundIn1);   // it leaves its place unfolded,
    FIELD(const Clip*, soundIn2);   // and is folded;
    FIELD(const Clip*, soundOut1);  // it leaves its place folded,
    FIELD(const Clip*, soundOut2);  // and is caught unfolded

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(folded, 1); }
};

// The butt plate on its end. A finger that takes hold of it moves the stock.
class uziStockButt : public MovesWith {
public:
    FIELD(uziStock*, stock);

    void onUpdate() override {
        if (touchedDown && !stock->touchedDown) ToggleTouchToOther(stock);
    }
};

// Held, it unscrews itself; then it can be drawn off over the barrel.
class uziBarrelScrew : public DetailDetachable {
public:
    enum Phase { screwed, unscrewed };

    FIELD(Object*, AttachedBounds);     // as far as its thread goes
    FIELD(Object*, PreAttachedBounds);  // on from there, off the barrel
    FIELD(Object*, DetachedBounds);
    FIELD(uziBarrel*, barrel);
    FIELD(float, speed);
    FIELD(Vec3, DetachedAngle);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
};

class uziSelector : public FireSelector {
public:
    uziSelector() { needs({"moveBoundsObj"}); }  // from safe to automatic

protected:
    void describe(Legs& legs) override;
};
