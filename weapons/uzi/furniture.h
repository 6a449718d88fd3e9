// What only the Uzi has: its folding stock, and a selector that slides.
#pragma once

#include "core/mechanisms/fire_control/fire_selector.h"
#include "core/mechanisms/followers/followers.h"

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

// A click takes it on as one that turns; and so does a long drag, past one place to the next.
class uziSelector : public FireSelector {
public:
    uziSelector() { needs({"moveBoundsObj"}); }  // from safe to automatic

    void onTouch(Vec3 touch_position) override;

protected:
    void describe(Legs& legs) override;

private:
    Rests places;
};
