// The ring of loose shells of a weapon that is filled by hand: each can be picked up, and some cartridges are
// laid out ready on the table.
#pragma once

#include "core/firing/bullet_pool.h"

class CartridgePool : public BulletPool {
public:
    // Where the cartridges lie that are laid out.
    FIELD(std::vector<Object*>, fixedPoolRespawns, std::vector<Object*>());

    void sceneStart() override;
    using BulletPool::EmmitNext;
    void EmmitNext(bool isFired, Object* EmmitDirection, float FlyOutForce, float MaxRandomForce,
                   float MaxTorqueY) override;

    // A live cartridge to be put somewhere.
    BulletShell& take();
    // Lay out again what has been used of them, or all. False when there was nothing to do.
    bool RespawnFixedBullets(bool respawnAll);
    const std::vector<BulletShell*>& shells() const { return pool; }

private:
    // One that is free, else the one that has lain about longest; never one in a hand.
    int next();

    std::vector<int> lastUse;  // of each in the ring
    int uses = 0;
};
