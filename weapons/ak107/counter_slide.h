// The balanced action of the AK-107: a weight that runs against the bolt
// carrier, so that the rifle hardly moves.
#pragma once

#include "core/mechanisms/action/lifted_carrier.h"
#include "core/mechanisms/takedown/hinged_part.h"

class ak107CounterSlideBlock;

// While the block is latched its weight and the carrier meet their stops
// together.
class ak107Slide : public LiftedCarrier {
public:
    FIELD(ak107CounterSlideBlock*, counterSlideBlock);
    FIELD(float, counterStop, kShare);  // so far it opens then

protected:
    void describe(Legs& legs) override;
    void endRecoil() override;
};

// It carries the weight, and the gear that links it with the carrier. A shot
// drives the carrier through it: without it nothing moves. One that is
// uncovered is thrown up by the shot, one that hangs on its way out is blown
// off.
class ak107CounterSlideBlock : public HingedPart, public ShotDriven {
public:
    FIELD(ak107Slide*, boltCarrier);
    PART(DetailDetachable*, coverBack, "cover");
    FIELD(DetailDetachable*, coverFront);
    FIELD(DetailDetachable*, recoilSpring);
    FIELD(DetailController*, counterSlideObj);  // the weight, on its way forwards
    FIELD(DetailController*, gearObj);

    void Fire() override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
