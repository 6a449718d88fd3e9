// What makes the pistol silent and steady: the tube around its pierced barrel, the silencer, and the wire
// stock, on which the silencer can be carried.
#pragma once

#include "core/firing/flame_emmiter.h"
#include "core/parts/detail_detachable.h"
#include "core/parts/part_of.h"
#include "core/parts/stateful_part.h"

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
    FIELD(Object*, detachedBounds);
    FIELD(Object*, prikladBounds);  // of the stock: from where it is laid against it to where it is fixed
    FIELD(Vec3, prikladDetachAngle);
    FIELD(Vec3, detachedAngle);
    FIELD(Object*, ZatvorStoporPoint);      // how far the slide can come forward
    FIELD(DetailController*, objZashelka);  // its latch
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

// Slides up onto the back of the grip.
class APB_priklad : public PartOf<APBGameController, StatefulPart> {
public:
    enum State { attached, preattached, detached };

    FIELD(Object*, attachedBounds);     // from its seat down to where it is released
    FIELD(Object*, preAttachedBounds);  // ... to where it comes off
    FIELD(Object*, detachedBounds);
    FIELD(const Clip*, soundConnect);
    FIELD(const Clip*, soundDisconnect);
    FIELD(const Clip*, soundAttach);
    FIELD(const Clip*, soundDetach);

    void onAllDetach() override { beginOn(detached); }
    void onAllAttach() override { beginOn(attached); }

protected:
    void describe(Legs& legs) override;
};

// Carries the recoil spring. Its forward axis lies along the bore; taken hold of, it turns free.
class APB_trubka : public PartOf<APBGameController, StatefulPart> {
public:
    enum State { attached, predetached, detached };

    FIELD(Object*, attachedBounds);  // from its seat forward off the barrel
    FIELD(Object*, detachedBounds);

    void onAllDetach() override { beginOn(detached); }
    void onAllAttach() override { beginOn(attached); }
    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;

protected:
    void describe(Legs& legs) override;
};

class APBFlameEmmiter : public FlameEmmiter {
public:
    FIELD(APB_glushak*, objGlushak);

    void Fire() override;
};
