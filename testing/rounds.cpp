/*
 * Counts rounds, shots and spent cases by going through all objects of a scene and adding up what
 * their components tell. Nothing is remembered between calls, so a test compares the counts it
 * takes before and after a move.
 */
#include "testing/rounds.h"

#include <functional>

#include "core/firing/bullet_emmiter.h"
#include "core/firing/bullet_fired.h"
#include "core/mechanisms/feeding/cartridge_source.h"
#include "core/mechanisms/feeding/grenade.h"
#include "core/mechanisms/feeding/tube_magazine.h"
#include "engine/scene/scene.h"

namespace {

int sum(const Scene& scene, const std::function<int(const Object&)>& count) {
    int all = 0;
    for (const auto& object : scene.objects())
        all += count(*object);
    return all;
}

// A cartridge that is a part of its own and sits in the weapon: in a chamber of its cylinder.
bool isSeatedRound(const Object& object) {
    // Being attached is what tells a seated round from one that lies ready on the table.
    const auto* shell = object.get<BulletShell>();
    const auto* part = object.get<DetailController>();
    return shell && part && object.isActive() && !shell->isBulletFired && !part->isOff();
}

}  // namespace

int countShots(const Scene& scene) {
    return sum(scene, [](const Object& object) {
        const auto* bullet = object.get<BulletFired>();
        const auto* grenade = object.get<Grenade>();
        return (bullet ? bullet->FireCount : 0) + (grenade ? grenade->FireCount : 0);
    });
}

int countRounds(const Scene& scene) {
    return sum(scene, [](const Object& object) {
        const auto* source = object.get<CartridgeSource>();
        const auto* cartridge = object.get<BulletEmmiter>();
        const auto* tube = object.get<TubeMagazine>();
        const auto* port = object.get<CartridgePort>();
        // A cartridge counts here until it is emitted or fired; after that it must not be taken
        // for a live one.
        const bool isFed = cartridge && cartridge->state != BulletEmmiter::emmited && !cartridge->isFired;
        const bool isPassing = port && port->holdsOne();
        // An object may carry several of these components, so their counts are added; each
        // condition that holds adds one.
        return (source ? source->count() : 0) + (tube ? tube->ammo_size : 0) + isFed + isPassing +
               isSeatedRound(object);
    });
}

int countCases(const Scene& scene) {
    return sum(scene, [](const Object& object) {
        const auto* shell = object.get<BulletShell>();
        // A link has the same mesh before and after the shot, so it leaves no case to count.
        const bool isLink = shell && shell->shellMesh == shell->bulletMesh;
        return shell && !isLink && shell->isBulletFired && object.isActive();
    });
}

int mostCases(const Scene& scene) {
    // With a pool its size is the limit; without one each shell in the scene can become one case,
    // whether it is active now or not.
    const auto* pool = scene.findOne<BulletPool>();
    return pool ? pool->bulletCount
                : sum(scene, [](const Object& object) { return object.get<BulletShell>() ? 1 : 0; });
}

std::string fillChambers(int count) {
    std::string moves;
    // For 2 this gives "; round6 to chamber0 100%; round7 to chamber1 100%": the leading separator
    // lets it follow other moves.
    for (int i = 0; i < count; ++i)
        moves += "; round" + std::to_string(6 + i) + " to chamber" + std::to_string(i) + " 100%";
    return moves;
}
