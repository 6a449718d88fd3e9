#include "weapons/uzi/bolt.h"

#include "engine/scene/scene.h"

COMPONENT(uziChargeLever);
COMPONENT(uziSlide);

void uziChargeLever::describe(Legs& legs) {
    legs.leg(0)
        .named("forward")
        .along(moveBoundsObj)
        .pose(fromAngle)
        .spring(Spring::toStart(speed).slowed())
        .clicking(soundForward, soundBack);
}

void uziSlide::describe(Legs& legs) {
    OpenBolt::describe(legs);
    for (const int leg : {inside, onSear})
        legs.also(leg).frontStop(leverAt, {});
    legs.leg(lifting)
        .named("lifting")
        .along(LiftBounds)
        .tilting(1, fromAngle, toAngle)
        .spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(inside, lifting).held().atStart().push(Z).when(later(canLeave));
    legs.go(lifting, inside).atStart().push(-Z).sound(soundIn);
    legs.go(lifting, loose).atEnd().push(Z).sound(soundOut);
    legs.go(loose, lifting).overZone().when(later(canLeave)).placed(0.95f).sound(soundIn);
}

void uziSlide::afterOnUpdate() {
    leverAt = lever->travelled() > 0 ? std::max(0.0f, travelOf(leverPusher)) : 0;
    if (isInside() && !touchedDown && leverAt > 0) pushedToEnd(leverPusher);
    OpenBolt::afterOnUpdate();
}

bool uziSlide::isLed() const {
    constexpr float kTouching = 0.01f;
    return OpenBolt::isLed() || (lever->touchedDown && getOpenPercent() < leverAt + kTouching);
}
