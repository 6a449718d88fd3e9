// What holds the MP5 together at its rear and around its barrel: the stock with its sliding butt, and the
// handguard.
#pragma once

#include "core/mechanisms/action/thrown_carrier.h"
#include "core/mechanisms/furniture/sliding_stock.h"

class mp5Stock;

// Its arms slide through the stock, along the receiver.
class mp5Butt : public SlidingStock {
public:
    FIELD(mp5Stock*, stock);

protected:
    void afterOnUpdate() override;
};

// It comes off as soon as the arms of the butt are clear of the receiver: later when that is pushed in.
class mp5Stock : public DrawnStock {
public:
    FIELD(mp5Butt*, butt);
    FIELD(Object*, exitPulledOut);
    FIELD(Object*, exitPushedIn);

protected:
    void afterOnUpdate() override;
};

// It comes forwards out of the receiver's rim as soon as it is pulled down, and then swings off.
class mp5HandGuard : public DetailDetachable {
public:
    enum Phase { inRim, comingOff };

    FIELD(Object*, AttachedBounds);     // out of the rim
    FIELD(Object*, PreAttachedBounds);  // from there off the weapon
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
};
