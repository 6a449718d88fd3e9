#include "core/mechanisms/cylinder/round.h"

#include "core/mechanisms/cylinder/cylinder.h"
#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"

COMPONENT(Round);

void Round::describe(Legs& legs) {
    constexpr float kAtMouth = 0.03f;
    constexpr float kAlmostHome = 0.9f;
    const int count = static_cast<int>(chambers.size());
    for (int chamber = 0; chamber < count; ++chamber) {
        legs.leg(chamber)
            .named(("chamber" + std::to_string(chamber)).c_str())
            .along(chambers[static_cast<size_t>(chamber)])
            .pose(fromAngle)
            .spring(Spring::toEnd(homeSpeed).when(
                [this] { return isPutIn || cylinder->roundsSlideHome() || way().progress() > kAlmostHome; }))
            .clicking(nullptr, soundSeated);
    }
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    for (int chamber = 0; chamber < count; ++chamber) {
        const auto isFree = [this, chamber] { return chamber == nearestFree(); };
        const auto flies = [this, chamber] { flyOn(*chambers[static_cast<size_t>(chamber)]); };
        legs.go(chamber, loose).atStart().orFree().sound(soundOut).then(flies);
        if (caseLeavesAt > 0)
            legs.go(chamber, loose)
                .below(caseLeavesAt)
                .orFree()
                .when({[this] { return isFired(); }, "it must be fired"})
                .sound(soundOut)
                .then(flies);
        legs.go(loose, chamber)
            .held()
            .overZone()
            .when({[this, chamber] { return !touchedDown || isPushedInto(chamber); }, "it must be pushed in"})
            .when(Condition(isFree, "another round sits there, or another chamber is nearer"))
            .placed(kAtMouth)
            .sound(soundIn)
            .then([this] { isPutIn = true; });
    }
}

void Round::flyOn(const Object& path) {
    if (throwSpeed == 0 || touchedDown) return;
    body()->setVelocity(normalised(path.position() - path.child(0)->position()) * throwSpeed);
}

// A hand that carries it across the cylinder means none of them.
bool Round::isPushedInto(int chamber) const {
    constexpr float kMostly = 0.7f;
    const Object* way = chambers[static_cast<size_t>(chamber)];
    return headsFor(alongPath(way)) > kMostly;
}

// Chambers lie close together, and some under others: it goes into the one in whose line it is seen.
int Round::nearestFree() const {
    const Ray look = camera().rayThrough(Vec2(camera().toScreen(object->position())));
    int nearest = loose;
    float least = std::numeric_limits<float>::max();
    for (int chamber = 0; chamber < static_cast<int>(chambers.size()); ++chamber) {
        const Object* way = chambers[static_cast<size_t>(chamber)];
        const Vec3 aside = normalised(glm::cross(look.direction, alongPath(way)));
        const float away = std::abs(glm::dot(look.origin - way->position(), aside));
        if (away >= least || cylinder->roundIn(chamber) || !cylinder->takesRound(chamber)) continue;
        nearest = chamber;
        least = away;
    }
    return nearest;
}

void Round::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    const Object* pusher = isFired() && cylinder->shellPusher ? cylinder->shellPusher : cylinder->extractor;
    if (isInCylinder() && pusher && cylinder->isExtracted(AttachedPhase)) pushedToStart(pusher);
    object->get<Collider>(1)->enabled = isInCylinder();
    isPutIn &= isInCylinder() && !isSeated();
}

std::optional<ClipMove> Round::broughtIntoReachBy() const {
    return cylinder->turnedFor(*this);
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
