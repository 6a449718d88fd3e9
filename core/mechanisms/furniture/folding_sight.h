// A sight that folds down on its rail.
#pragma once

#include "core/mechanisms/levers/selector.h"

// It stands at `fromAngle` and lies at `toAngle`.
class FoldingSight : public Selector {
public:
    enum State { up, folded };

    FIELD(bool, beginsFolded, false);

protected:
    void describe(Legs& legs) override {
        restAt(legs, {{up, "up", &fromAngle}, {folded, "folded", &toAngle}});
    }
    void afterOnAllAttach() override { beginOn(beginsFolded ? folded : up); }
};
