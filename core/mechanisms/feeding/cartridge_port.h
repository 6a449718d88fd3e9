// How loose cartridges get into a weapon and out of it again: a place at which they pass, and the cartridge
// that lies about.
#pragma once

#include "core/firing/cartridge_pool.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/parts/detail_detachable.h"
#include "core/parts/detail_fixed.h"

// It stands for whichever cartridge is passing there.
class CartridgePort : public DetailFixed {
public:
    FIELD(FeedingEmmiter*, cartridge);
    PART(CartridgePool*, bulletPoolObj, "cases");
    FIELD(const Clip*, soundBulletIn);
    FIELD(const Clip*, soundBulletOut);

    // The path on which one goes in. At an end of it lies the zone over which it is pushed.
    virtual Object* wayIn() const = 0;
    // The path on which a cartridge is pushed on from there, if that is another one.
    virtual Object* wayOn() const { return nullptr; }
    // Whether one may go in now.
    virtual bool takesOne() const = 0;
    // Whether one that is put in now falls straight through.
    virtual bool letsOneFall() const { return false; }
    // The finger that brought it pushes it further; otherwise it lets go.
    virtual bool isPushedOn() const { return false; }
    // A loose one arrives.
    virtual void AddOne() = 0;
    // One is on its way between the hand and what holds the others.
    virtual bool holdsOne() const { return false; }

protected:
    void afterOnStart() override;
    void showCartridge(bool isShown);
    // A cartridge leaves the weapon there, into the hand that holds this one,
    void putIntoHand(const Object* place);
    // A cartridge falls out of the weapon there, pushed that way.
    void drop(const Object* place, Vec3 push);
    // Lay out again what has been used of the cartridges on the table.
    void layOutCartridges() const;

private:
    BulletShell& takeLoose(const Object* place);
};

// A loose cartridge that can be picked up, and pushed into a port. Spent cases can only be picked up.
class LooseCartridge : public DetailDetachable {
public:
    enum Phase { loaded };  // through the first of its ports; the numbers of the others follow

    FIELD(std::vector<CartridgePort*>, port);

    // Its pool puts it in.
    bool isMovedByGame() const override { return false; }
    void onStart() override;
    void onAllDetach() override { vanish(); }
    void onAllAttach() override { vanish(); }
    void onGameStart() override {}  // the pool lays them out

    // The leg on which it goes in there,
    int wayInto(const CartridgePort& itsPort) const;
    // The leg on which a hand pushes it on through that port.
    int wayThrough(const CartridgePort& itsPort) const;
    // It has just been taken out there, and is in a hand.
    void comeOutOf(const CartridgePort& itsPort);

protected:
    void describe(Legs& legs) override;

private:
    void goInto(CartridgePort& itsPort);
    void vanish();
};
