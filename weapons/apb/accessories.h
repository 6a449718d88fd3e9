// The silencer, which can be carried on the wire stock, and what a shot does to it.
#pragma once

#include "core/firing/flame_emmiter.h"
#include "core/parts/detail_detachable.h"
#include "core/parts/part_of.h"

class APBGameController;

// Its forward axis lies along the bore, about which it is turned free.
class APB_glushak : public PartOf<APBGameController, DetailDetachable> {
public:
    enum Phase {
        detached = loose,
        attached,        // locked on the barrel
        preattached,     // on the barrel, turned free
        priklad_rotate,  // laid against the stock
        priklad_attach   // fixed on the stock
    };

    FIELD(Object*, attachedBounds);     // its play on the barrel
    FIELD(Object*, preAttachedBounds);  // from there to where it comes off
    FIELD(Object*, prikladBounds);      // of the stock: from where it is laid against it to where it is fixed
    FIELD(Vec3, prikladDetachAngle);
    FIELD(Vec3, detachedAngle);
    FIELD(float, slideStop, kShare);  // so far off the slide can come with it on the barrel
    PART(DetailController*, objZashelka, "silencerLatch");  // its latch
    FIELD(const Clip*, soundConnect);
    FIELD(const Clip*, soundDisconnect);
    FIELD(const Clip*, soundAttach);
    FIELD(const Clip*, soundDetach);

    bool isOnBarrel() const { return AttachedPhase == attached || AttachedPhase == preattached; }
    // A shot throws it off unless it is locked.
    void DetachByZatvor();

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    bool isTurnedFree() const;
};

class APBFlameEmmiter : public FlameEmmiter {
public:
    PART(APB_glushak*, objGlushak, "silencer");

    void Fire() override;
};
