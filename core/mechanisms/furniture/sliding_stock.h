// A stock that slides on its tube and locks at several places.
#pragma once

#include "core/parts/detail_fixed.h"

class SlidingStock : public DetailFixed {
public:
    SlidingStock() { needs({"moveBoundsObj"}); }  // from pushed in to pulled out

    FIELD(int, places, 5, Range{2});             // evenly along its travel
    FIELD(int, startPlace, 2, kFrom0);           // counted from 0
    FIELD(DetailController*, lockObj, nullptr);  // the lever that frees it
    FIELD(const Clip*, soundPush);
    FIELD(const Clip*, soundRelease);

protected:
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    float placeAt(int number) const { return static_cast<float>(number) / static_cast<float>(places - 1); }
};
