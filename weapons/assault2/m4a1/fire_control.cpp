#include "weapons/assault2/m4a1/fire_control.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "weapons/assault2/m4a1/game.h"

COMPONENT(m4a1BulletEmmiter);
COMPONENT(m4a1Selector);
COMPONENT(m4a1Trigger);
COMPONENT(m4a1Hammer);
COMPONENT(m4a1Sear);
COMPONENT(m4a1AutoSear);

// ---- Cartridge ----

bool m4a1BulletEmmiter::canFeed() const {
    return FeedingEmmiter::canFeed() && weapon().boltObj->AttachedPhase != DetailDetachable::loose;
}

void m4a1BulletEmmiter::Fire() {
    BulletFiredObj->FlameEmmiterObj->flashType = weapon().silencerObj->isOn()        ? FlameEmmiter::Silencer
                                                 : weapon().flameArrestorObj->isOn() ? FlameEmmiter::Muzzle
                                                                                     : FlameEmmiter::Default;
    FeedingEmmiter::Fire();
}

void m4a1BulletEmmiter::Emmit() {
    FeedingEmmiter::Emmit();
    weapon().dustCoverObj->Open();
}

// ---- Selector ----

void m4a1Selector::describe(Legs& legs) {
    restAt(legs,
           {{safe, "safe", safeAngle}, {single, "single", singleAngle}, {automatic, "automatic", autoAngle}});
}

Vec3 m4a1Selector::leastAngle() const {
    return weapon().hammerObj->CockedState == m4a1Hammer::free ? blockedByHammerAngle : fromAngle;
}

// ---- Trigger ----

Vec3 m4a1Trigger::restAngle() const {
    return weapon().hammerObj->CockedState == m4a1Hammer::free ? onDecockAngle : toAngle;
}

Vec3 m4a1Trigger::limitAngle() const {
    return weapon().selectorObj->state == m4a1Selector::safe ? onSafetyAngle : fromAngle;
}

// ---- Hammer ----

void m4a1Hammer::afterOnStart() {
    notches = {
        {&CockedFrontAngle, [this] { return !weapon().triggerObj->isHammerReleased(); }, soundCockFront},
        {&CockedBackAngle, [this] { return weapon().searObj->isHolding(); }, soundCockBack},
        {&AutoCockedAngle, [this] { return weapon().autoSearObj->isHolding(); }, soundAutoCock}};
}

void m4a1Hammer::afterOnUpdate() {
    // An open receiver shows the hammer cocked, whatever it was before.
    if (!weapon().lowerObj->isClosed()) return beginOnNotch(onTrigger);
    NotchedHammer::afterOnUpdate();
}

bool m4a1Hammer::canFire() const {
    return NotchedHammer::canFire() && weapon().strikerObj->AttachedPhase == 0;
}

bool m4a1Hammer::isOnFiringPin() const {
    constexpr float kClose = 3;  // degrees
    return weapon().slideObj->isWorking() && object->localEuler().y < fromAngle.y + kClose;
}

// ---- Sears ----

void m4a1Sear::afterOnUpdate() {
    const bool isOff = weapon().selectorObj->state == m4a1Selector::automatic;
    const float pulled = isOff ? 0 : weapon().triggerObj->triggeredPercent;
    setFromToAnglePercentRotation(1, std::min(pulled, weapon().hammerObj->getRoomFor(m4a1Hammer::onSear)));
}

bool m4a1Sear::isHolding() const {
    constexpr float kAtRest = 0.15f;
    return getFromToAnglePercentRotation(1) > kAtRest;
}

void m4a1AutoSear::afterOnUpdate() {
    const bool isOn = weapon().selectorObj->state == m4a1Selector::automatic;
    const float open = isOn ? weapon().slideObj->getBoltLockedPercent() : 0;
    setFromToAnglePercentRotation(1, std::min(open, weapon().hammerObj->getRoomFor(m4a1Hammer::onAutoSear)));
}

bool m4a1AutoSear::isHolding() const {
    return weapon().selectorObj->state == m4a1Selector::automatic && !weapon().slideObj->isOnFirePosition();
}
