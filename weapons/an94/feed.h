// The feed of the AN-94. A cable turns round a pulley and draws a pusher forwards while the bolt carrier goes
// back: so the next cartridge is out of the magazine, and ready before the chamber, when the carrier comes
// home.
#pragma once

#include "core/mechanisms/feeding/magazine.h"
#include "weapons/an94/firing_device.h"

// Its end is hooked to the bolt carrier, or laid aside.
class an94CableEnd : public DetailFixed {
public:
    enum State { hooked, aside };

    FIELD(Object*, AttachedBounds);   // off its hook on the carrier,
    FIELD(Object*, AttachedBounds1);  // and from there aside
    FIELD(an94Slide*, boltCarrier);
    FIELD(an94FiringDevice*, firingDevice);
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

protected:
    void describe(Legs& legs) override;
    void afterOnAllDetach() override { beginOn(aside, 1); }
};

class an94Pusher : public DetailDetachable {
public:
    enum Phase { onTrack, comingOff };

    FIELD(Object*, AttachedBounds);     // its track, as long as the travel of the carrier
    FIELD(Object*, PreAttachedBounds);  // and from its rear end off the firing device
    FIELD(an94Slide*, boltCarrier);
    FIELD(an94CableEnd*, cableEnd);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
};

// The cartridge that the pusher takes from the magazine to the feed position. From there the bolt takes it
// on.
class an94BulletEmmiter : public DetailController, public CartridgeSource {
public:
    enum State { empty, onItsWay, fed };

    FIELD(BoxMagazine*, magazine);
    FIELD(an94FiringDevice*, firingDevice);
    FIELD(an94Pusher*, pusher);
    FIELD(Object*, pusherPoint);      // its claw
    FIELD(Object*, rightInMagazine);  // where the top cartridge lies in either column
    FIELD(Object*, leftInMagazine);
    FIELD(Object*, feedPosition);
    PART(BulletShell*, Bullet, "shell");
    FIELD(BulletEmmiter*, cartridge);  // the one in the chamber
    FIELD(const Clip*, soundLeaveMag);

    int standing() const override { return state; }
    std::string stateName(int itsState) const override;

    // It waits at the feed position, and the pusher has the next one before it.
    bool isInWay() const;

    // What the bolt takes from there.
    const CartridgeSource* supply() const override { return this; }
    bool isInPlace() const override { return true; }
    int count() const override { return state == fed; }
    void take() override { become(empty); }
    void giveBack() override { become(fed); }

    void onAllDetach() override { become(empty); }
    void onAllAttach() override { become(empty); }
    void onGameStart() override;
    void onUpdate() override;

private:
    void become(State next);
    // How far the pusher's claw has come from the magazine to the feed position.
    float getPushed() const;
    void follow(float pushed);
    // It stands under the pusher, and has one to give.
    bool isMagazineReady() const;

    State state = empty;
    bool isPusherBehind = false;  // it has gone back behind the cartridges in the magazine
    Object* start = nullptr;      // where this one comes from
    float gone = 0;               // how far it has come from there
};
