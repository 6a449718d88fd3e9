// What recoils in the AN-94: its barrel and receiver, as one piece, in a housing that the shooter holds. On
// the way back the bolt carrier in it goes to and fro, so that a second shot can leave before the first one
// is felt.
#pragma once

#include "core/firing/bullet_emmiter.h"
#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/hinged_part.h"

class an94BulletEmmiter;
class an94FiringDevice;
class an94Hammer;
class an94Sear;

// The recoil of the device around it drives it to and fro; a hand draws it back against the cable.
class an94Slide : public Slide {
public:
    enum Phase { inside, comingOut };

    FIELD(Object*, PreAttachedBounds);  // from the rear end of its travel up out of the device
    FIELD(Vec3, liftedAngle);
    // How far it opens, as shares of its whole travel: on safe,
    FIELD(float, safeStop, kShare);
    FIELD(float, blockedStop, kShare);  // with a cartridge in the way of the next one,
    FIELD(float, hammerStop, kShare);   // with the hammer behind it,
    FIELD(float, liftedStop, kShare);   // and with that half out
    FIELD(SlidingSwitch*, safety);
    FIELD(an94FiringDevice*, firingDevice);
    FIELD(an94BulletEmmiter*, nextCartridge);
    FIELD(an94Hammer*, hammer);
    FIELD(HingedPart*, buffer);
    FIELD(DetailDetachable*, bolt);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    // It stands so far forward that the hammer has room to come out.
    bool isClearOfHammer() const { return isInside() && getOpenPercent() < liftedStop; }

protected:
    void describe(Legs& legs) override;
};

// It comes out forwards, off its guide rod, and then muzzle first.
class an94FiringDevice : public DetailDetachable, public ShotDriven {
public:
    enum Phase { home, forwards, lifted };

    FIELD(Object*, AttachedBounds0);  // its recoil
    FIELD(Object*, AttachedBounds1);  // off the guide rod
    FIELD(Object*, AttachedBounds2);  // and out of the housing
    // So much of the recoil after a shot the bolt carrier is open,
    FIELD(float, opensWithin, kShare);
    FIELD(float, closesWithin, kShare);  // and after so much closed again: then a second shot may fall
    FIELD(float, recoilSpeed, kAbove0);  // units for each second, in each pass
    FIELD(float, returnSpeed, kAbove0);
    FIELD(an94Slide*, boltCarrier);
    FIELD(an94Hammer*, hammer);
    FIELD(an94Sear*, sear);
    FIELD(an94BulletEmmiter*, nextCartridge);
    FIELD(BulletEmmiter*, cartridge);
    FIELD(HingedPart*, cover);
    FIELD(LockLever*, coverLock);
    PART(FireShaker*, fireShakerObj, "weapon");
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);
    FIELD(const Clip*, soundBack);
    FIELD(const Clip*, soundForward);

    void Fire() override;

    bool isOnFire() const { return stroke != resting; }
    // The trigger, the hammer's way and the housing meet.
    bool isConnected() const { return AttachedPhase == home || AttachedPhase == forwards; }
    float getRecoil() const;
    // How far the bolt carrier is open by it, from 0 to 1.
    float getFiringPercent() const;
    // Another shot may fall now.
    bool letsHammerGo() const;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { rest(); }
    void afterOnAllDetach() override { rest(); }
    void afterOnUpdate() override;

private:
    // What it does, in this order. After a first shot the carrier opens and closes before it has gone half
    // the way; there it waits for a second one.
    enum Stroke { resting, opening, closing, waiting, backwards, returning };
    // The carrier is closed and open with the device at these places.
    struct CarrierTrip {
        float closed = 0;
        float open = 0;
    };

    void rest();
    void begin(Stroke next, float until, CarrierTrip itsTrip);
    void goOn();
    bool isGoingBack() const { return stroke != resting && stroke != returning; }

    Stroke stroke = resting;
    CarrierTrip trip;
    float mark = 1;             // where this part of its way back ends
    float shotAt = 0;           // where the last shot has found it
    bool isFirstShot = true;    // of this pull
    bool mayFireTwice = false;  // before it has come to its rear stop
};
