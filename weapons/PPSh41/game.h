// The game of the PPSh-41 submachine gun: its parts, and what is its own.
#pragma once

#include "weapons/common/hinged_smg.h"

// A button under the receiver: it rests in a notch at either end of its slot, out of which it is drawn first.
class PPSh41Selector : public FireSelector {
public:
    enum State { medium = burst + 1 };

    FIELD(Object*, SingleBounds);  // from the notch into the slot
    FIELD(Object*, MultiBounds);
    FIELD(Object*, MediumBounds);  // along the slot, from single shots to automatic fire
    FIELD(Vec3, SingleAngle);
    FIELD(Vec3, MediumAngle);
    FIELD(Vec3, MultiAngle);

protected:
    void describe(Legs& legs) override;
};

class PPSh41GameCtrl : public HingedSmgCtrl {
public:
    FIELD(HingedReceiver*, upperObj);  // with the barrel; its rear end tips up
    FIELD(ReleaseButton*, upperLockObj);

protected:
    void describe() override;
};
