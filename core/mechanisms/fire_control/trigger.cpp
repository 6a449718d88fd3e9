#include "core/mechanisms/fire_control/trigger.h"

#include "engine/scene/scene.h"

COMPONENT(Trigger);

namespace {

constexpr float kReturnSpeed = 180;  // degrees for each second

}  // namespace

void Trigger::describe(Legs& legs) {
    for (const State each : {released, pulled})
        legs.leg(each).turning(limit, rest).spring(Spring::turnTo(rest, kReturnSpeed));
    legs.also(released).named("released");
    legs.also(pulled).named("pulled");
    legs.go(released, pulled).held().atStart().sound(soundPushed);
    legs.go(pulled, released).beyond(0.5f).orFree().sound(soundPushed);
}

void Trigger::afterOnAllAttach() {
    rest = toAngle;
    limit = fromAngle;
    beginOn(released, 1);
    triggeredPercent = 0;
}

void Trigger::afterOnUpdate() {
    rest = restAngle();
    limit = limitAngle();
    DetailFixed::afterOnUpdate();
    triggeredPercent = getFromToAnglePercentRotation(1, toAngle, fromAngle);
}
