// What no other weapon has like the P90: the bolt that leaves over the open front of the body, and the dust
// cover that holds it back.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/parts/detail_fixed.h"

// With the receiver off it is pushed forward on its rail, and lifted off there.
class p90Slide : public Slide {
public:
    enum Phase { inside, onRail };

    FIELD(Object*, PreAttachedBounds);  // from closed, forward to where it is lifted off
    FIELD(float, coverStop, kShare);    // where a closed dust cover holds it, as a share of its travel
    FIELD(float, pastCover, kShare);    // ... and from where on its rail it is clear of that
    FIELD(float, hammerStop, kShare);   // as far as it gets on its rail with the hammer down
    // ... and so far from home the receiver can still be pushed on over it
    FIELD(float, fittedBelow, kShare);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    // The receiver goes on, and takes it home.
    RULE(Question, isPushedHome, never);
    bool givesWay() const;
    bool isInWayOfCover() const;

protected:
    void describe(Legs& legs) override;
};

// A shot throws it open. It shuts only behind a bolt that is drawn back, and then keeps that there.
class p90DustCover : public DetailFixed {
public:
    enum State { open, closed };

    PART(p90Slide*, slide, "bolt");
    FIELD(Vec3, blockedAngle);  // so far it gets while the bolt is in its way
    FIELD(const Clip*, soundClose);
    FIELD(const Clip*, soundOpen);

    // What it latches on is in its place.
    RULE(Question, isLatchThere, toBeSaid);

    void Open();

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
    void afterOnAllAttach() override { beginOn(open); }
    void afterOnAllDetach() override { beginOn(open); }

private:
    Vec3 limit{0};  // now
};
