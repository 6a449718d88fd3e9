// The carrying handle of a barrel that is changed by it: it rises when the barrel is taken hold of, and hands
// the finger on to that.
#pragma once

#include "core/parts/detail_detachable.h"
#include "core/parts/detail_fixed.h"

// Down at `fromAngle`, raised at `toAngle`.
class BarrelHandle : public DetailFixed {
public:
    FIELD(DetailDetachable*, barrel);

    // What must hold for it to take hold of a barrel in its place.
    RULE(Question, frees, toBeSaid);

    DetailController* handsOnTo() const override { return barrel; }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
