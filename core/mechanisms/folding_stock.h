// A stock that swings between folded, at `fromAngle`, and unfolded, at `toAngle`. Let go on its way it goes
// on to the nearer end.
#pragma once

#include "core/parts/detail_fixed.h"

class FoldingStock : public DetailFixed {
public:
    enum State { unfolded, folded };

    FIELD(DetailController*, releaseObj,
          nullptr);  // a button that is pressed as long as a finger holds the stock
    FIELD(const Clip*, soundClose);
    FIELD(const Clip*, soundOpen);

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(unfolded, 1); }
    void afterOnUpdate() override;
};
