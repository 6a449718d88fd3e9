/*
 * Poses the bipod's mount and legs on each update from the state of the flash hider and the gas
 * tube. The mount works out its angle before the base update, because describe() has tied its pose
 * to `turned`. A leg runs the base update first, then lets its short slide and its screw follow
 * its angle.
 */
#include "weapons/bar1918a2/bipod.h"

#include <utility>

#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"
#include "weapons/bar1918a2/fire_control.h"

COMPONENT(barBipodRoot);
COMPONENT(barBipod);

void barBipodRoot::describe(Legs& legs) {
    RailPart::describe(legs);
    legs.also(inside).pose(turned).spring(Spring::toStart(0.5f).when(!off(muzzle) || held(muzzle)));
    legs.also(loose).pose(detachAngle);
}

void barBipodRoot::afterOnUpdate() {
    turned = muzzle->isOff() ? detachAngle : glm::mix(fromAngle, toAngle, muzzle->way().progress());
    RailPart::afterOnUpdate();
}

void barBipod::chooseRests() {
    FoldingLeg::chooseRests();
    // A curve value of 0.75 puts the folded rest three quarters of the way from `toAngle` to
    // `fromAngle`. Off the weapon nothing is in the way and the leg folds fully.
    const float room = isOnWeapon() ? curveOnGasTube.at(gasTube->getDrawnPercent()) : 1;
    foldedNow[axis] = glm::mix(toAngle[axis], fromAngle[axis], room);
}

void barBipod::afterOnAllAttach() {
    FoldingLeg::afterOnAllAttach();
    settle();
}

void barBipod::settle() {
    setInCurrentBoundsPercentPosition(0);
    screwObj->setInCurrentBoundsPercentPosition(0);
    for (const Clip* clip : {soundUnscrew, soundScrew})
        soundCtrl->setCanPlay(clip, false);
}

void barBipod::afterOnUpdate() {
    constexpr float kAtRest = 0.01f;
    constexpr float kSlideSpeed = 4;  // of its short way, for each second
    FoldingLeg::afterOnUpdate();

    const float turned = getFromToAnglePercentRotation(axis, toAngle, foldedNow);
    const bool isOut = touchedDown || turned > kAtRest;
    setInCurrentBoundsPercentPosition(
        moveTowards(getInCurrentBoundsPercentPosition(), isOut ? 1 : 0, kSlideSpeed * kFrameTime));
    // The screw is out while the leg is held or between its ends, and goes in again at either
    // rest.
    moveScrew(touchedDown || (turned > kAtRest && turned < 1 - kAtRest));
}

void barBipod::moveScrew(bool isOut) {
    constexpr float kSpeed = 3;  // of its thread, for each second
    // The exchange stores the new state as it compares, so a sound plays once for each change.
    if (isOut != std::exchange(isUnscrewed, isOut)) soundCtrl->PlaySound(isOut ? soundUnscrew : soundScrew);
    const float out =
        moveTowards(screwObj->getInCurrentBoundsPercentPosition(), isOut ? 1 : 0, kSpeed * kFrameTime);
    screwObj->setInCurrentBoundsPercentPosition(out);
    screwObj->object->setLocalEuler(glm::mix(screwObj->fromAngle, screwObj->toAngle, out));
}
