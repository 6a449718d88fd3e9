#include "core/mechanisms/fire_control/trigger.h"

#include "engine/scene/scene.h"

COMPONENT(Trigger);

namespace {

constexpr float kReturnSpeed = 180;  // degrees for each second
constexpr float kSlidesBack = 0.5f;  // units for each second
constexpr float kHalf = 0.5f;

}  // namespace

void Trigger::describe(Legs& legs) {
    for (const State each : {released, pulled}) {
        Leg& leg = legs.leg(each).named(each == released ? "released" : "pulled");
        if (slides()) {
            leg.along(moveBoundsObj).rearStop(mostPull, {}).spring(Spring::toStart(kSlidesBack));
        } else {
            leg.turning(limit, rest).spring(Spring::turnTo(rest, kReturnSpeed));
        }
    }
    Transition& pull = legs.go(released, pulled).held().sound(soundPushed);
    Transition& release = legs.go(pulled, released).orFree().sound(soundPushed);
    if (slides()) {
        pull.atEnd();
        release.below(kHalf);
    } else {
        pull.atStart();
        release.beyond(kHalf);
    }
}

void Trigger::afterOnAllAttach() {
    rest = toAngle;
    limit = fromAngle;
    beginOn(released, slides() ? 0 : 1);
    triggeredPercent = 0;
}

void Trigger::afterOnUpdate() {
    rest = restAngle();
    limit = limitAngle();
    mostPull = limitPull();
    DetailFixed::afterOnUpdate();
    triggeredPercent = slides() ? clamp01(getInCurrentBoundsPercentPosition())
                                : getFromToAnglePercentRotation(1, toAngle, fromAngle);
}
