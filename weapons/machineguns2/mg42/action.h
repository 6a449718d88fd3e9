// What is the MG 42's own: the bolt carrier and the buffer that stops it, the barrel that goes back with the
// locked bolt, the slide that cocks it, and the mount of the bipod.
#pragma once

#include "core/mechanisms/open_bolt.h"
#include "core/mechanisms/turned_part.h"

// Turned out of its lock it is pushed off by the recoil spring.
class mg42Buffer : public TurnedPart {
public:
    FIELD(DetailDetachable*, recoilSpring);
    FIELD(float, pushSpeed);  // units for each second

protected:
    void describe(Legs& legs) override;
};

// Only the locked buffer stops it: a shot throws both out of the receiver.
class mg42Slide : public RearBolt {
public:
    FIELD(mg42Buffer*, buffer);
    FIELD(float, thrownSpeed);  // units for each second; slow enough to stay on the table

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override;
    void afterOnAllDetach() override;
    void endRecoil() override;
    // Nothing locks it: the cartridge is thrown out.
    void misfire() override { cartridge->Emmit(); }

private:
    bool isThrown = false;
};

// In its jacket it recoils with the bolt that is locked to it. It comes out through the door.
class mg42Barrel : public DetailDetachable {
public:
    enum Phase { seated, comingOut };

    FIELD(Object*, RecoilBounds);    // its recoil
    FIELD(Object*, AttachedBounds);  // from its seat out of the jacket
    FIELD(Object*, DetachedBounds);
    FIELD(mg42Slide*, boltCarrier);
    FIELD(Curve, recoil);  // how far it has gone back, by the travel of a carrier that a shot drives
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

    Condition isFree;  // the door is open

protected:
    void describe(Legs& legs) override;
};

// It draws the bolt carrier back. With that out of the weapon it goes on to the rear and is turned off its
// rail.
class mg42CockingSlide : public DetailDetachable {
public:
    enum Phase { inSlot, comingOff };

    FIELD(Object*, AttachedBounds);     // from its place at rest to the rear end of its slot
    FIELD(Object*, PreAttachedBounds);  // from there off its rail
    FIELD(Object*, DetachedBounds);
    FIELD(mg42Slide*, boltCarrier);
    FIELD(Object*, handlePusher);  // riding on the carrier: where the handle stands at rest
    FIELD(const Clip*, soundForward);
    FIELD(const Clip*, soundBack);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    Condition canLeave;

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};

// It is clamped under the jacket, at the muzzle or behind.
class mg42BipodsRoot : public DetailDetachable {
public:
    enum Phase { inFront, atRear };

    FIELD(Object*, AttachedFBounds);  // from its place to where it comes off
    FIELD(Object*, AttachedRBounds);
    FIELD(Object*, DetachedBounds);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

protected:
    void describe(Legs& legs) override;
};
