/*
 * Links selector, trigger, sears, hammer and firing pin, which read each other's state through
 * weapon() as they update. The selector limits the trigger and turns the single-fire sear on.
 * Trigger and sears say whether their notches hold the hammer, and the hammer's angle in turn
 * moves the firing pin. A bolt that isn't in its carrier stops both feeding and firing.
 */
#include "weapons/assault/ak/fire_control.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "weapons/assault/ak/game.h"

COMPONENT(akBulletEmmiter);
COMPONENT(akSelector);
COMPONENT(akTrigger);
COMPONENT(akHammer);
COMPONENT(akBackSear);
COMPONENT(akAutoSear);
COMPONENT(akStriker);

bool akBulletEmmiter::canFeed() const {
    return FeedingEmmiter::canFeed() && weapon().boltObj->AttachedPhase == akBolt::inside;
}

// ---- Selector ----

void akSelector::describe(Legs& legs) {
    restAt(legs,
           {{single, "single", singleAngle}, {automatic, "automatic", autoAngle}, {safe, "safe", safeAngle}});
    legs.also(automatic, safe);
}

Vec3 akSelector::mostAngle() const {
    // With the carrier drawn back the lever goes no farther than automatic, as on safe it would
    // close the slot where the handle stands.
    return weapon().slideObj->isDrawnBack() ? autoAngle : toAngle;
}

// ---- Trigger ----

Vec3 akTrigger::restAngle() const {
    // isHammerReleased() asks for less than onDecockAngle, so a trigger resting right on it is
    // ready to hold the hammer again.
    return weapon().hammerObj->CockedState == akHammer::free ? onDecockAngle : toAngle;
}

Vec3 akTrigger::limitAngle() const {
    return weapon().selectorObj->state == akSelector::safe ? safetyAngle : fromAngle;
}

// ---- Hammer ----

void akHammer::afterOnStart() {
    // The entries stand in the order of the enum after free: trigger, back sear, auto sear. Keep
    // both in step.
    notches = {{&FrontSearCockedAngle, [this] { return !weapon().triggerObj->isHammerReleased(); },
                soundOnFrontCock},
               {&BackSearCockedAngle, [this] { return weapon().backSearObj->isHolding(); }, soundOnBackCock},
               {&AutoCockedAngle, [this] { return weapon().autoSearObj->isHolding(); }, soundOnAutoCock}};
}

void akHammer::afterOnUpdate() {
    // The state is taken before the base moves the hammer, since afterwards a fall from the
    // trigger's notch couldn't be told from one that lay down already.
    const int before = CockedState;
    NotchedHammer::afterOnUpdate();
    if (before == onTrigger && CockedState == free) reached(before);
}

bool akHammer::canFire() const {
    return NotchedHammer::canFire() && weapon().boltObj->AttachedPhase == akBolt::inside;
}

// ---- Sears ----

void akBackSear::afterOnUpdate() {
    const bool isOn = weapon().selectorObj->state == akSelector::single;
    const float pulled = isOn ? weapon().triggerObj->triggeredPercent : 0;
    // The hammer limits the sear: pulled 0.8 with room for 0.1 it stands at 0.1, below the 0.15
    // that isHolding() needs. Off single fire it goes to 0 and lets go.
    setFromToAnglePercentRotation(1, std::min(pulled, weapon().hammerObj->getRoomFor(akHammer::onBackSear)));
}

bool akBackSear::isHolding() const {
    constexpr float kAtRest = 0.15f;
    return getFromToAnglePercentRotation(1) > kAtRest;
}

void akAutoSear::afterOnUpdate() {
    const float open = weapon().slideObj->getLockedPercent();
    setFromToAnglePercentRotation(1, std::min(open, weapon().hammerObj->getRoomFor(akHammer::onAutoSear)));
}

bool akAutoSear::isHolding() const {
    // The carrier decides here, not the angle of the sear, which the hammer may keep from turning
    // fully.
    return !weapon().slideObj->isOnFirePosition();
}

// ---- Firing pin ----

void akStriker::afterOnUpdate() {
    constexpr float kClose = 3;  // degrees
    const akHammer& hammer = *weapon().hammerObj;
    // For a fromAngle.y of 10 the pin goes forward below 13 degrees. It is set on each update, so
    // it drops back once the hammer rises.
    const bool isStruck = weapon().slideObj->isWorking() && weapon().slideObj->isOnFirePosition() &&
                          hammer.object->localEuler().y < hammer.fromAngle.y + kClose;
    setInCurrentBoundsPercentPosition(isStruck ? 1 : 0);
}
