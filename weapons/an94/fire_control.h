// The fire control of the AN-94: a hammer that slides behind the bolt carrier, the sear that holds it, and
// its trigger.
#pragma once

#include "core/mechanisms/fire_control/trigger.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "weapons/an94/firing_device.h"

// The buffer behind it carries its spring.
class an94Hammer : public DetailDetachable {
public:
    enum Phase { inside, comingOut };

    FIELD(Object*, AttachedBounds);      // from the firing pin to the rear end
    FIELD(Object*, PreAttachedBounds);   // and from there out of the firing device
    FIELD(Object*, p2OnSear);            // where its notch holds it
    FIELD(Object*, slide2hammerPusher);  // the rear of the bolt carrier
    FIELD(float, fallSpeed, kAbove0);    // units for each second, in each pass
    FIELD(an94Slide*, boltCarrier);
    FIELD(an94FiringDevice*, firingDevice);
    FIELD(an94Sear*, sear);
    FIELD(HingedPart*, buffer);
    FIELD(BulletEmmiter*, cartridge);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);
    FIELD(const Clip*, soundFire);
    FIELD(const Clip*, soundCock);

    bool isHeldBySear() const override { return isCocked; }
    // On its way from the notch to the firing pin,
    bool isFalling() const { return canFire && !isCocked; }
    // or let go, to fall in the next pass.
    bool isReleased() const;
    // So far forward that the buffer finds its place behind it.
    bool leavesRoomForBuffer() const { return AttachedPhase == inside && travelled() < 0.2f; }

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { isCocked = canFire = false; }
    void afterOnAllDetach() override { isCocked = canFire = false; }
    void afterOnUpdate() override;

private:
    void strike();

    bool isCocked = false;  // its notch has passed the sear
    bool canFire = false;   // and it has not struck since
};

// The recoil parts it from the trigger, as the selector wants it: after one shot, after two, or never. It
// takes hold again once the trigger has been let go.
class an94Sear : public DetailFixed {
public:
    FIELD(Trigger*, trigger);
    FIELD(FireMode*, selector);
    FIELD(an94FiringDevice*, firingDevice);
    FIELD(an94Slide*, boltCarrier);
    FIELD(float, releasingPull, kShare);  // as a share of the whole pull
    // So far back, as a share of the recoil, it is parted from the trigger: for single shots,
    FIELD(float, singleTravel, kShare);
    FIELD(float, burstTravel, kShare);  // and for two
    FIELD(const Clip*, soundDisconnect);
    FIELD(const Clip*, soundConnect);

    bool isPulled() const;
    bool isReleasingTheHammer() const;

    void check(const Complaint& report) override;

protected:
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    bool isDisconnected = false;
};

// The firing device takes it along on its way back, as long as the grip holds them together.
class an94Trigger : public Trigger {
public:
    FIELD(Vec3, onSafetyAngle);                 // as far as it goes on safe
    FIELD(Curve, curveOnFiringDevice, kShare);  // how far its rest is pulled, by the recoil
    FIELD(an94FiringDevice*, firingDevice);
    FIELD(LatchedPart*, grip);

protected:
    Vec3 restAngle() const override;
    Vec3 limitAngle() const override { return isStopped() ? onSafetyAngle : fromAngle; }
    bool isAtRest() const override;
};
