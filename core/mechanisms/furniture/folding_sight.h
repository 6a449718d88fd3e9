// A sight that folds down on its rail. Past half way it goes over, and lets go of the finger.
#pragma once

#include "core/parts/detail_fixed.h"

// It stands at `fromAngle` and lies at `toAngle`.
class FoldingSight : public DetailFixed {
public:
    enum State { up, folded };

    FIELD(int, axis, 1);  // about which it folds: 0, 1 or 2 for its own x, y or z
    FIELD(const Clip*, soundUp);
    FIELD(const Clip*, soundDown);

protected:
    void describe(Legs& legs) override;
};
