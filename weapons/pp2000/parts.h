// What only the PP-2000 has: magazines that also serve as its stock, and the receiver with its barrel.
#pragma once

#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_selector.h"
#include "core/mechanisms/furniture/folding_stock.h"

// It fits the well in the grip and, while the stock is off, the socket at the rear. Carried about it turns
// for the one that it is nearer to.
class pp2000Magazine : public BoxMagazine {
public:
    static constexpr int asStock = hanging + 1;
    static constexpr int leavingSocket = asStock + 1;

    FIELD(Object*, StockBounds);  // from its seat in the socket to where it comes out
    FIELD(Vec3, angleStock);
    // Carried so far behind the well's mouth it turns for the socket, and nearer than that for the well.
    FIELD(float, turnsForSocketAt, kFrom0);
    FIELD(float, turnsForWellAt, kFrom0);
    FIELD(pp2000Magazine*, other);
    FIELD(bool, isInAtStart, true);

    bool isInWell() const { return AttachedPhase == latched || AttachedPhase == unlatched; }
    bool isInSocket() const { return AttachedPhase == asStock || AttachedPhase == leavingSocket; }

    void onAllAttach() override;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    bool isForSocket = false;
    Vec3 carriedAngle{0};
};

class pp2000Selector : public FireSelector {
public:
    FIELD(Vec3, blockedAngle);  // as far towards safe as an open slide lets it go
};

// It is lifted a little, then drawn off forwards, tipping up as it goes.
class pp2000Receiver : public DetailDetachable {
public:
    enum Phase { seated, released, slidingOff };

    FIELD(Object*, AttachedBounds);  // from its seat to where it is free
    FIELD(Object*, RemovalBounds);   // from there off the weapon
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
};

// It sits in the socket at the start of every game: only in free firing it comes off.
class pp2000StockMount : public LatchedPart {
public:
    void onAllDetach() override { onAllAttach(); }
};

// The butt on its mount. Every game begins with it folded and pushed in: held, it slides out, and then it can
// be swung open. While the mount is not in its socket, a finger on the butt carries that.
class pp2000Stock : public SideFoldingStock {
public:
    FIELD(Object*, SlideBounds);  // from where it is pushed in to where it swings
    // So far it opens while the weapon lies on it, as a share of the way folded.
    FIELD(float, tableStop, kShare);
    PART(LatchedPart*, mount, "stockRoot");

    void onAllAttach() override { beginOn(folded); }
    void onAllDetach() override { beginOn(folded); }
    void onUpdate() override;

protected:
    void describe(Legs& legs) override;
};
