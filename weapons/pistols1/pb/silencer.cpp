/*
 * Adds this pistol's conditions to the legs from TurnedPart::describe(): a shot can throw off an
 * unlocked silencer, and the gas tube needs the guard open.
 */
#include "weapons/pistols1/pb/silencer.h"

#include "weapons/pistols1/pb/game.h"

COMPONENT(pbSilencer);
COMPONENT(pbGasTube);

void pbSilencer::describe(Legs& legs) {
    TurnedPart::describe(legs);
    // The flag alone is not enough: the push waits until the bullet has left the barrel.
    const auto isPushed = [this] {
        return isDetachingByFire && weapon().BulletFiredObj->isBulletOutTheBarrel;
    };
    legs.also(onRail).spring(Spring::toEnd(blowOffSpeed).when(isPushed));
    legs.also(onRail, locked);
    legs.also(onRail, loose).then([this] {
        // Only the direction of the last move is kept; the speed is blowOffSpeed.
        if (isDetachingByFire) body()->setVelocity(normalised(moveDelta) * blowOffSpeed);
        isDetachingByFire = false;
    });
    legs.also(loose, onRail).when([this] {
        return weapon().gasTubeObj->AttachedPhase == locked && weapon().silencerCoverObj->isLatched();
    });
}

void pbGasTube::describe(Legs& legs) {
    TurnedPart::describe(legs);
    const auto isGuardOpen = [this] { return weapon().triggerGuardObj->isOpen(); };
    legs.also(locked, onRail).when(isGuardOpen);
    legs.also(loose, onRail).when(isGuardOpen).when([this] { return weapon().isBarrelDressed(); });
}
