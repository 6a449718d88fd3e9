/*
 * Carries a shot from the trigger to the cartridge: the sear weighs pull, selector, recoil and
 * carrier, the hammer asks it whether to go, and a falling hammer strikes near the front of its
 * track. Two flags hold the hammer's part: isCocked while the notch holds it, and canFire from
 * then until it strikes or a hand lets it down. The recoil also parts the sear from the trigger
 * and shifts the trigger's rest.
 */
#include "weapons/an94/fire_control.h"

#include "engine/scene/scene.h"
#include "weapons/an94/feed.h"

COMPONENT(an94Hammer);
COMPONENT(an94Sear);
COMPONENT(an94Trigger);

// ---- Hammer ----

void an94Hammer::describe(Legs& legs) {
    const Condition hasRoom([this] { return boltCarrier->isClearOfHammer(); },
                            "the bolt carrier must be closed");
    legs.leg(inside)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(fallSpeed).slowed().when(in(buffer)))
        .fallingHome();
    legs.leg(comingOut).named("comingOut").along(PreAttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(inside, comingOut).held().beyond(0.8f).push(X + Z).when(off(buffer) && hasRoom).placed(0.05f);
    legs.go(comingOut, inside).held().atStart().placed(1);
    legs.slidesOff(comingOut, soundOut, soundIn).when(off(buffer) && hasRoom);
}

void an94Hammer::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase != inside) {
        isCocked = canFire = false;
        return;
    }
    const bool isLed = touchedDown || buffer->touchedDown;  // a hand lets it down; so it strikes nothing
    // Letting go clears isCocked alone. canFire stays set, which makes isFalling() true, unless a
    // hand leads the hammer or the buffer: then it is cleared further down.
    if (isCocked && (isLed || sear->isReleasingTheHammer())) isCocked = false;
    if (isCocked) pushedToEnd(p2OnSear);
    if (boltCarrier->isInside()) pushedToEnd(slide2hammerPusher);
    const Vec3 backwards = alongPath(AttachedBounds);
    const bool isBehindNotch = glm::dot(object->position() - p2OnSear->position(), backwards) > 0;
    if (isBehindNotch && !isCocked && !isLed) {
        isCocked = canFire = true;
        soundCtrl->PlaySound(soundCock);
    }
    if (isLed) canFire = false;
    if (isFalling() && travelled() < 0.02f) strike();
}

bool an94Hammer::isReleased() const {
    return canFire && (!isCocked || sear->isReleasingTheHammer());
}

void an94Hammer::strike() {
    // Cleared first, so one fall strikes once, whether or not a live cartridge is there.
    canFire = false;
    soundCtrl->PlaySound(soundFire);
    const bool isLoaded = cartridge->state == BulletEmmiter::zatvor && !cartridge->isFired;
    if (isLoaded && firingDevice->isConnected() && boltCarrier->isOnFirePosition()) cartridge->Fire();
}

// ---- Sear ----

bool an94Sear::isPulled() const {
    return firingDevice->isConnected() && trigger->triggeredPercent > 0.02f;
}

bool an94Sear::isReleasingTheHammer() const {
    return !isDisconnected && firingDevice->isConnected() && trigger->triggeredPercent > releasingPull &&
           boltCarrier->isOnFirePosition() && firingDevice->letsHammerGo();
}

void an94Sear::check(const Complaint& report) {
    DetailFixed::check(report);
    // With closesWithin at 0.5, a singleTravel of 0.3 parts the sear before a second shot may
    // fall, while a burstTravel of 0.7 leaves it joined for that shot and parts it afterwards.
    const float secondShot = firingDevice->closesWithin;
    if (singleTravel >= secondShot) report("single fire would give two shots");
    if (burstTravel <= secondShot) report("a burst would give one shot");
}

void an94Sear::afterOnAllAttach() {
    isDisconnected = false;
    object->setLocalEuler(fromAngle);
}

void an94Sear::afterOnUpdate() {
    const int mode = selector->fireMode();
    const float recoil = firingDevice->getRecoil();
    // Other modes do not part it; there letsHammerGo() of the firing device spaces the shots.
    const bool isParted = (mode == FireMode::single && recoil > singleTravel) ||
                          (mode == FireMode::burst && recoil > burstTravel);
    if (isParted && !isDisconnected) {
        isDisconnected = true;
        soundCtrl->PlaySound(soundDisconnect);
    } else if (!isParted && isDisconnected && !isPulled()) {
        // Reached only when the recoil has fallen back and the trigger is let go, so one held
        // through a single shot gives no second.
        isDisconnected = false;
        soundCtrl->PlaySound(soundConnect);
    }
    const float pull = firingDevice->isConnected() && !isDisconnected ? trigger->triggeredPercent : 0;
    setFromToAnglePercentRotation(1, pull);
}

// ---- Trigger ----

bool an94Trigger::isAtRest() const {
    constexpr float kBack = 0.01f;
    return Trigger::isAtRest() && firingDevice->getRecoil() < kBack;
}

Vec3 an94Trigger::restAngle() const {
    // The curve's 0 gives toAngle and its 1 gives fromAngle, the angle of a full pull: at 0.25 the
    // rest lies a quarter of the way there.
    const bool isTakenAlong = grip->isLatched() && firingDevice->AttachedPhase == an94FiringDevice::home;
    return isTakenAlong ? glm::mix(toAngle, fromAngle, curveOnFiringDevice.at(firingDevice->getRecoil()))
                        : toAngle;
}
