// What a weapon is fed from: a magazine that is put in, one that is built in, a tube, a belt.
#pragma once

#include "core/firing/bullet_emmiter.h"
#include "core/mechanisms/feeding/cartridge_set.h"

class CartridgeSource {
public:
    virtual ~CartridgeSource() = default;

    // Whether it is where the bolt can take a cartridge from it.
    virtual bool isInPlace() const = 0;
    virtual int count() const = 0;
    // The bolt takes the top cartridge, or leaves it there after all.
    virtual void take() = 0;
    virtual void giveBack() = 0;
    // One that the bolt has left lying on its way goes back there; else it waits for the bolt.
    virtual bool takesBack() const { return false; }
    // The next one is still on its way up, and the bolt waits for it.
    virtual bool isBringingUp() const { return false; }
    // How many more go in from above.
    virtual int room() const { return 0; }
    // Whether the top cartridge lies on the other side of two.
    virtual bool isTopOnLeft() const { return false; }
    // The way of its cartridges to the chamber, where it differs from that of the weapon's other sources.
    virtual Object* ownWay() const { return nullptr; }
    // Those that lie on each other under the bolt, if they do, which presses them down.
    virtual CartridgeSet* stack() { return nullptr; }

    bool isEmpty() const { return count() == 0; }
};
