// What the AK-12 has on its stock, its barrel and its receiver beyond the parts that many rifles share.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/furniture/sliding_stock.h"
#include "core/mechanisms/takedown/rail_part.h"

// The cap of the gas tube, locked like the muzzle device. Only with it on does a shot work the action, and
// one that hangs loose is thrown off.
class ak12GasTubeCap : public MuzzleDevice, public ShotDriven {
public:
    FIELD(Slide*, boltCarrier);

    void Fire() override;
};

// The sliding part of the stock. Its lever alone moves it: a finger that takes hold of it elsewhere folds the
// stock.
class ak12StockPlastic : public SlidingStock {
public:
    PART(SideFoldingStock*, stock, "stockTube");

protected:
    void afterOnUpdate() override;
};

// The butt pad: it slides up and down over the butt and locks at several heights. Below them all it lies
// clear of the cleaning kit behind it; above them it comes off.
class ak12StockRubber : public DetailDetachable {
public:
    enum Phase { closed, lowered, raised };

    FIELD(Object*, AttachedBounds);       // from its lowest place up to where it comes off
    FIELD(float, step, kSomeShare);       // from one height to the next, as a share of its way
    FIELD(float, startHeight, kFrom0);    // counted from its lowest place
    FIELD(float, blockedByCase, kShare);  // so far up it goes while the cleaning kit sticks out
    FIELD(RailPart*, cleaningKit);
    PART(DetailController*, LockObj, "padButton");  // its button
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundPush);
    FIELD(const Clip*, soundRelease);

    // The cleaning kit behind it can pass.
    bool isClearOfCase() const;

    // Closed it is at each of its heights.
    bool isAsGoodAsOn(int leg) const override { return leg == closed && AttachedPhase == closed; }
    void onAllDetach() override { beginOn(lowered); }
    void onAllAttach() override { beginOn(closed, startHeight * step); }

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    float highestClosed = 0;
    bool isLockedByThisHand = false;  // which has pushed it up from its lowest place
};

// The sling's ring hangs down, whichever side is up.
class ak12Ring : public DetailFixed {
protected:
    void afterOnUpdate() override;
};
