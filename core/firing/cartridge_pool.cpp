/*
 * Extends the ring with cartridges that lie ready at fixed places, and chooses shells by use
 * instead of in turn. The ring fills the first bulletCount entries of the pool and the laid-out
 * ones follow, so next never hands those out. Both EmmitNext and take get their shell from next.
 */
#include "core/firing/cartridge_pool.h"

#include "core/parts/detail_detachable.h"
#include "engine/scene/scene.h"

COMPONENT(CartridgePool);

void CartridgePool::sceneStart() {
    if (!pool.empty()) return;
    BulletPool::sceneStart();
    // Sized before the laid-out shells are added, as only the ring is tracked.
    lastUse.assign(pool.size(), 0);
    for (size_t i = 0; i < fixedPoolRespawns.size(); ++i)
        addShell();
}

int CartridgePool::next() {
    int found = 0;
    int foundUse = std::numeric_limits<int>::max();
    for (int i = 0; i < bulletCount; ++i) {
        const Object* shell = pool[static_cast<size_t>(i)]->object;
        const auto* part = shell->get<DetailController>();
        if (part && part->touchedDown) continue;
        // A hidden shell counts as 0 and so goes before any that lies about. With all visible and
        // last uses of 4, 2 and 3, the second is taken.
        const int use = shell->isActive() ? lastUse[static_cast<size_t>(i)] : 0;
        if (use >= foundUse) continue;
        found = i;
        foundUse = use;
    }
    lastUse[static_cast<size_t>(found)] = ++uses;
    return found;
}

void CartridgePool::EmmitNext(bool isFired, Object* EmmitDirection, float FlyOutForce, float MaxRandomForce,
                              float MaxTorqueY) {
    // The pool must be filled before next looks through it.
    sceneStart();
    current_counter = next();
    const Object& thrown = *pool[static_cast<size_t>(current_counter)]->object;
    BulletPool::EmmitNext(isFired, EmmitDirection, FlyOutForce, MaxRandomForce, MaxTorqueY);
    // A live one comes to lie where it can be picked up.
    if (auto* loose = isFired ? nullptr : thrown.get<DetailDetachable>()) loose->flyOut();
}

BulletShell& CartridgePool::take() {
    BulletShell& shell = *pool[static_cast<size_t>(next())];
    shell.object->setActive(true);
    shell.Init(false);
    return shell;
}

bool CartridgePool::RespawnFixedBullets(bool respawnAll) {
    bool hasLaidOut = false;
    for (size_t i = 0; i < fixedPoolRespawns.size(); ++i) {
        // With a ring of 30, the first place belongs to entry 30.
        BulletShell& shell = *pool[static_cast<size_t>(bulletCount) + i];
        if (shell.object->isActive() && !respawnAll) continue;
        shell.object->setActive(true);
        shell.Init(false);
        shell.object->setPosition(fixedPoolRespawns[i]->position());
        shell.object->setRotation(fixedPoolRespawns[i]->rotation());
        if (auto* body = shell.object->get<RigidBody>()) {
            body->setVelocity(Vec3(0));
            body->setAngularVelocity(Vec3(0));
        }
        hasLaidOut = true;
    }
    return hasLaidOut;
}
