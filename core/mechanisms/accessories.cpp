/*
 * Takes an accessory off along AttachedBounds, leg 0 of its way, into the loose leg, and lets it
 * back onto leg 0 only while there is no other one or that one is off.
 */
#include "core/mechanisms/accessories.h"

#include "engine/scene/scene.h"

COMPONENT(MuzzleDevice);
COMPONENT(RailSight);

void Accessory::onAllDetach() {
    // onAllAttach calls this as well, so the one that is on at the start begins on leg 0 whether
    // all is taken apart or put together.
    if (isOnAtStart) {
        beginOn(0);
    } else {
        DetailDetachable::onAllDetach();
    }
}

void MuzzleDevice::describe(Legs& legs) {
    constexpr float kSpeed = 0.1f;
    legs.leg(0)
        .named("attached")
        .along(AttachedBounds)
        .tilting(0, fromAngle, toAngle)
        .whileHeld(Spring::toEnd(kSpeed))
        .spring(Spring::toEnd(blowOffSpeed).when([this] { return isBlownOff; }))
        .spring(Spring::toStart(kSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);
    legs.go(0, loose).atEnd().sound(soundOut).then([this] {
        if (isBlownOff) body()->setVelocity(normalised(moveDelta) * blowOffSpeed);
        isBlownOff = false;
    });
    legs.go(loose, 0)
        .overZone()
        .onceAway()
        .when([this] { return !other || !other->isOn(); })
        .placed(1)
        .letGo()
        .sound(soundIn);
}

void MuzzleDevice::afterOnUpdate() {
    Accessory::afterOnUpdate();
    if (AttachedPhase == 0 && standsAt(AttachedBounds)) isBlownOff = false;
}

void RailSight::describe(Legs& legs) {
    constexpr float kQuickPush = 0.02f;
    legs.leg(0).named("attached").along(AttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(0, loose).held().sound(soundOut).when([this] { return getLocalMoveDirection().z > kQuickPush; });
    legs.go(loose, 0)
        .overZone()
        .onceAway()
        .push(-Z)
        .when([this] { return !other || !other->isOn(); })
        .placed(0)
        .sound(soundIn);
}

void RailSight::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    // The screws are tight only while the sight is on and untouched. At 720 degrees a second a
    // quarter turn takes an eighth of a second.
    for (DetailController* screw : screws)
        screw->SpringRotate(720 * kFrameTime, isOn() && !touchedDown ? screw->fromAngle : screw->toAngle);
}
