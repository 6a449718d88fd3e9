#include "weapons/pistols1/pb/silencer.h"

#include "weapons/pistols1/pb/game.h"

COMPONENT(pbSilencer);
COMPONENT(pbGasTube);
COMPONENT(pbSleeve);

void pbBayonet::describe(Legs& legs) {
    constexpr float kUnlockSpeed = 270;
    constexpr int kAlongBore = 0;
    legs.leg(locked)
        .named("attached")
        .standing(AttachedBounds)
        .lever(kAlongBore, fromAngle, toAngle)
        .whileHeld(Spring::turnTo(toAngle, kUnlockSpeed))
        .spring(Spring::turnTo(fromAngle, kUnlockSpeed));
    legs.leg(onRail).named("onRail").along(AttachedBounds).pose(toAngle);
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    legs.go(locked, onRail).held().atEnd().anyPush().placed(0.05f).sound(soundOut2);
    legs.go(onRail, locked).atStart().letGo().sound(soundIn2);
    legs.go(onRail, loose).atEnd().sound(soundOut3);
    legs.go(loose, onRail).held().overZone().placed(0.95f).sound(soundIn1);
}

void pbBayonet::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    DetailDetachable::onTouchDown(touch_position, pivot_point, touchIndex);
    if (AttachedPhase == locked) soundCtrl->PlaySound(soundOut1);
}

void pbSilencer::describe(Legs& legs) {
    pbBayonet::describe(legs);
    const auto isBlownOff = [this] {
        return isDetachingByFire && weapon().BulletFiredObj->isBulletOutTheBarrel;
    };
    legs.also(onRail).spring(Spring::toEnd(blowOffSpeed).when(isBlownOff));
    legs.also(onRail, locked);
    legs.also(onRail, loose).then([this] {
        if (isDetachingByFire) body()->setVelocity(normalised(moveDelta) * blowOffSpeed);
        isDetachingByFire = false;
    });
    legs.also(loose, onRail).when([this] {
        return weapon().gasTubeObj->AttachedPhase == locked && weapon().silencerCoverObj->isLatched();
    });
}

void pbGasTube::describe(Legs& legs) {
    pbBayonet::describe(legs);
    const auto isGuardOpen = [this] { return weapon().triggerGuardObj->isOpen(); };
    legs.also(locked, onRail).when(isGuardOpen);
    legs.also(loose, onRail).when(isGuardOpen).when([this] { return weapon().isBarrelDressed(); });
}
