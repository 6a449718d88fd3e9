// What moves when the rifle fires, and comes out of the opened receiver: the bolt carrier with its gas
// piston, the bolt in it, and the recoil spring behind it.
#pragma once

#include "core/mechanisms/slide.h"
#include "core/parts/part_of.h"

class AKGameController;

class akSlide : public PartOf<AKGameController, BoltCarrier> {
public:
    enum Phase { inside, lifted, comingOut };

    FIELD(Object*, PreAttachedBounds);  // from the rear stop up and back out of the receiver
    FIELD(Object*, DetachedBounds);
    FIELD(Vec3, liftedAngle);
    FIELD(float, safeStop);    // how far it opens with the selector on safe,
    FIELD(float, hammerStop);  // and when the hammer is down as well
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut);

    bool isSprung() const override;
    // So far back that it stands in the way of the selector.
    bool isDrawnBack() const;

protected:
    void describe(Legs& legs) override;
    void endRecoil() override;
};

class akBolt : public PartOf<AKGameController, DetailDetachable> {
public:
    enum Phase { inside, comingOut };

    FIELD(Object*, LockedBounds);    // in the carrier, from locked to unlocked
    FIELD(Object*, AttachedBounds);  // from locked out of the carrier
    FIELD(Object*, DetachedBounds);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
};

// Its rear end sits in a notch of the receiver and holds the cover.
class akRecoil : public PartOf<AKGameController, DetailDetachable> {
public:
    enum Phase { seated, lifted, comingOut };

    FIELD(Object*, AttachedBounds);     // from its notch to where it is pushed free of it
    FIELD(Object*, PreAttachedBounds);  // from there out of the carrier
    FIELD(Object*, DetachedBounds);
    FIELD(Vec3, detachedAngle);
    FIELD(DetailController*, SpringEndObj);
    FIELD(Object*, slide2rodPusher);  // of the carrier: where the spring ends
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
