/*
 * Remembers where each loose part or cartridge came to rest and how long it has lain there, and
 * adds a line to the report when one turns kinematic with no hand holding anything and nothing
 * lying over it. The counts are steps, so watch() has to run once after each.
 */
#include "testing/restless.h"

#include <utility>

#include "core/firing/bullet_shell.h"
#include "core/input/multi_touch_controller.h"
#include "core/parts/detail_controller.h"
#include "core/parts/loose_parts.h"
#include "core/parts/root_detail.h"
#include "engine/base/text.h"
#include "engine/scene/scene.h"

void Restless::watch() {
    constexpr int kAtRest = 20;
    constexpr int kSettles = 8;  // so long a free hand lets it find a better place
    constexpr float kRolls = 0.05f;
    constexpr float kCovers = -0.03f;
    // Two parts may go along in one hand.
    const bool isHeld = game.mtCtrl->holdAnything();
    for (const auto& thing : game.object->scene().objects()) {
        const auto* body = thing->get<RigidBody>();
        const auto* part = thing->get<DetailController>();
        if (!body || !thing->isActive() || part == game.rootDetail || (part && part->touchedDown)) {
            rests.erase(thing.get());
            continue;
        }
        if (!part && !thing->get<BulletShell>()) continue;
        Rest& rest = rests[thing.get()];
        const Vec3 place = thing->position();
        if (!body->isKinematic()) {
            // Measured from where the rest began, not from the last step, so a slow creep adds up
            // until the count starts anew.
            const bool isStill = glm::distance(place, rest.place) < kRolls;
            rest = isStill ? Rest{rest.place, rest.steps + 1, rest.freeSteps + !isHeld} : Rest{place};
            continue;
        }
        // Putting zero counts in its place lets one departure be told only once.
        const Rest before = std::exchange(rest, Rest{place});
        const bool hasLain = before.steps > kAtRest && before.freeSteps > kSettles;
        if (!hasLain || isHeld || !liesFree(*thing, kCovers) || (part && liesHidden(*part))) continue;
        all += "\n" + thing->name + " from " + toText(before.place.x) + " " + toText(before.place.z);
    }
}
