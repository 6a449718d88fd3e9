// A stock that slides on its tube and locks at several places.
#pragma once

#include "core/parts/detail_fixed.h"

// One with another `toAngle` than `fromAngle` has to be turned to that before it slides, and turns back where
// it locks.
class SlidingStock : public DetailFixed {
public:
    SlidingStock() { needs({"moveBoundsObj"}); }  // from pushed in to pulled out

    FIELD(int, places, 5, Range{2});             // evenly along its travel
    FIELD(int, startPlace, 2, kFrom0);           // counted from 0
    FIELD(DetailController*, lockObj, nullptr);  // the lever that frees it, or a button, on a path
    FIELD(const Clip*, soundPush);
    FIELD(const Clip*, soundRelease);

protected:
    // How far along its travel a place lies, and which one it goes to from there.
    virtual float placeAt(int number) const;
    virtual int placeNear(float travel) const;

    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    bool isTurned() const;
    // Whether it lets the stock go.
    bool moveLock(bool isAtPlace);
};
