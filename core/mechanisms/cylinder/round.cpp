#include "core/mechanisms/cylinder/round.h"

#include "core/game/game_controller.h"
#include "core/mechanisms/cylinder/cylinder.h"
#include "core/parts/root_detail.h"
#include "engine/scene/scene.h"

COMPONENT(Round);

void Round::describe(Legs& legs) {
    constexpr float kAtMouth = 0.03f;
    const int count = static_cast<int>(chambers.size());
    for (int chamber = 0; chamber < count; ++chamber) {
        legs.leg(chamber)
            .named(("chamber" + std::to_string(chamber)).c_str())
            .along(chambers[static_cast<size_t>(chamber)])
            .pose(fromAngle)
            .spring(Spring::toEnd(homeSpeed).when([this] { return cylinder->roundsSlideHome(); }))
            .clicking(nullptr, soundSeated);
    }
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    for (int chamber = 0; chamber < count; ++chamber) {
        const auto isFree = [this, chamber] { return !cylinder->roundIn(chamber); };
        legs.go(chamber, loose).atStart().orFree().sound(soundOut);
        legs.go(loose, chamber)
            .held()
            .overZone()
            .when([this, chamber] { return cylinder->takesRound(chamber); })
            .when(Condition(isFree, "another round sits there"))
            .placed(kAtMouth)
            .sound(soundIn);
    }
}

void Round::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (isInCylinder() && cylinder->extractor) pushedToStart(cylinder->extractor);
    object->get<Collider>(1)->enabled = isInCylinder();
}

bool Round::isSeated() const {
    constexpr float kSeated = 0.99f;
    return isInCylinder() && way().progress() > kSeated;
}

void Round::load(int chamber) {
    object->setActive(true);
    object->get<BulletShell>()->Init(false);
    beginOn(chamber, 1);
}

void Round::lie(const Object& place) {
    object->setActive(true);
    object->get<BulletShell>()->Init(false);
    DetailDetachable::onAllDetach();
    object->setPosition(game->rootDetail->placeNow(place.position()));
    object->setRotation(place.rotation());
}

void Round::hide() {
    DetailDetachable::onAllDetach();
    object->setActive(false);
}

void Round::fire() {
    object->get<BulletShell>()->Init(true);
}
