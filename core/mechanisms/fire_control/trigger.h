// A trigger that a finger pulls from its rest to a limit.
#pragma once

#include "core/parts/detail_fixed.h"

// At rest it stands at `toAngle`, fully pulled at `fromAngle`. One with a path slides along that instead.
class Trigger : public DetailFixed {
public:
    enum State { released, pulled };

    FIELD(const Clip*, soundPushed, nullptr);  // as it comes to either end

    float triggeredPercent = 0;  // how far it is pulled

protected:
    void describe(Legs& legs) override;
    // What holds it elsewhere: the hammer pushes it, the safety stops it.
    virtual Vec3 restAngle() const { return toAngle; }
    virtual Vec3 limitAngle() const { return fromAngle; }
    // ... and one that slides, as a share of its path.
    virtual float limitPull() const { return 1; }

    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    bool slides() const { return moveBoundsObj; }

    Vec3 rest{0};  // now
    Vec3 limit{0};
    float mostPull = 1;
};
