#include "weapons/oc14/launcher.h"

#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(oc14GP25Selector);
COMPONENT(oc14TriggerGP25);
COMPONENT(oc14GP25Hammer);
COMPONENT(oc14GP25VOG);

namespace {

constexpr float kReleases = 0.95f;  // so far pulled, the trigger lets the hammer go,
constexpr float kConnects = 0.05f;  // and so far let go it takes hold of it again

}  // namespace

void oc14TriggerGP25::describe(Legs& legs) {
    constexpr float kSpeed = 0.25f;
    const Condition isForRifle([this] { return worksRifle(); }, "it pulls the rifle's trigger");
    const Spring letOut = Spring::toStart(Squeeze::kSlideSpeed).when(squeeze.isLetOut());
    const Spring pull = Spring::toEnd(Squeeze::kSlideSpeed).when(squeeze.isOn());
    for (const State each : {released, pulled})
        legs.leg(each)
            .along([this] { return worksRifle() ? RifleBounds : LauncherBounds; })
            .pose(fromAngle)
            .rearStop(safeStop, isForRifle && is(selector, FireSelector::safe))
            .whileHeld(letOut)
            .whileHeld(pull)
            .spring(letOut)
            .spring(pull)
            .spring(Spring::toStart(kSpeed));
    legs.also(released).named("released");
    legs.also(pulled).named("pulled");
    legs.go(released, pulled).held().beyond(0.9f);
    legs.go(pulled, released).below(0.5f).orFree();
}

void oc14TriggerGP25::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    DetailFixed::onTouchDown(touch_position, pivot_point, touchIndex);
    squeeze.begin();
}

void oc14TriggerGP25::afterOnUpdate() {
    const Vec3 way = alongPath(LauncherBounds);
    squeeze.follow(*this, way, state == pulled, standsAt(LauncherBounds), true);
    DetailFixed::afterOnUpdate();
}

void oc14GP25Hammer::check(const Complaint& report) {
    DetailFixed::check(report);
    const Object* rifleEnd = launcherTrigger->RifleBounds->child(0);
    const Object* start = launcherTrigger->LauncherBounds;
    const float pull = glm::distance(start->position(), rifleEnd->position()) /
                       glm::distance(start->position(), start->child(0)->position());
    if (pull >= kReleases) report("a pull for the rifle would launch the grenade");
}

void oc14GP25Hammer::afterOnAllAttach() {
    state = led;
    object->setLocalEuler(startAngle);
}

// True when it has arrived.
bool oc14GP25Hammer::turnTo(const Vec3& angles, float degreesPerSecond) {
    SpringRotate(degreesPerSecond * kFrameTime, angles);
    return same(object->localRotation(), fromEuler(angles));
}

void oc14GP25Hammer::afterOnUpdate() {
    const float pull = launcherTrigger->getPull(launcherTrigger->LauncherBounds);
    switch (state) {
        case led:
            setFromToAnglePercentRotation(startAngle, toAngle, clamp01(pull / kReleases));
            if (pull > kReleases) state = falling;
            break;
        case falling:
            if (!turnTo(fromAngle, 1800)) break;
            state = rebounding;
            soundCtrl->PlaySound(soundFire);
            grenade->tryFire();
            break;
        case rebounding:
            if (turnTo(startAngle, 90)) state = waiting;
            break;
        case waiting:
            if (pull > kConnects) break;
            state = led;
            soundCtrl->PlaySound(soundConnect);
    }
}

void oc14GP25VOG::onAllAttach() {
    if (game->isFiringGame()) {
        onAllDetach();
    } else {
        beginOn(latched);
    }
}

void oc14GP25VOG::onGameStart() {
    object->setActive(!game->startsStripped());
}

void oc14GP25VOG::onLaunched() {
    const bool isHeldShut = cover->AttachedPhase != ReceiverCover::closed || stock->state != LockLever::open;
    if (!isHeldShut) cover->way().take(ReceiverCover::lifted);
}
