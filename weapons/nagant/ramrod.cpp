#include "weapons/nagant/ramrod.h"

#include "core/parts/root_detail.h"
#include "engine/scene/scene.h"
#include "weapons/nagant/game.h"

COMPONENT(nagantRamrod);
COMPONENT(nagantDrum);

void nagantRamrod::describe(Legs& legs) {
    constexpr float kTurn = 360;
    constexpr float kHome = 0.3f;
    constexpr float kOut = 0.75f;  // let go there it goes the rest by itself
    drawn = BlockedBounds ? BlockedBounds->child(0) : nullptr;
    const Condition isTubeShut = is(weapon().ramrodTubeObj, LockLever::locked);
    const Condition isTubeOpen = is(weapon().ramrodTubeObj, LockLever::open);
    const auto isNearHome = [this] { return travelled() < kHome; };
    legs.leg(attached)
        .named("attached")
        .standing(BlockedBounds)
        .pose(toAngle)
        .whileHeld(Spring::turnTo(fromAngle, kTurn))
        .spring(Spring::turnTo(toAngle, kTurn));
    legs.leg(blockTube)
        .named("blockTube")
        .along(BlockedBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(1).when(isNearHome))
        .spring(Spring::toEnd(1).when([this] { return travelled() > kOut; }))
        .frontStop(drumStop, is(weapon().drumObj, Cylinder::comingOff));
    legs.leg(unblockTube).named("unblockTube").standing(drawn).pose(fromAngle);
    legs.leg(inDrum)
        .named("inDrum")
        .along(BlockedBounds)
        .pose(fromAngle)
        .spring(Spring::toEnd(2))
        .frontStop(drumStop, {[this] {
                                  const nagantDrum& drum = *weapon().drumObj;
                                  return !drum.isOff() && drum.atGate() < 0;
                              },
                              "no chamber stands before it"});

    const Condition isTurnedFree(
        [this] { return angleBetween(object->localRotation(), fromEuler(fromAngle)) < 1; },
        "it must be turned free");
    legs.go(attached, blockTube).held().push(-X).when(isTurnedFree);
    legs.go(blockTube, attached).atStart().orFree().sound(soundAttach);
    legs.go(blockTube, unblockTube).held().atEnd().sound(soundUnblock);
    legs.go(blockTube, unblockTube).notHeld().atEnd().anyPush();
    const Condition isPushedAside(
        [this] {
            const Vec3 aside = glm::cross(object->right(), kUp);
            return isLedTo(aside) || isLedTo(-aside);
        },
        "the hand must lead it aside");
    legs.go(unblockTube, unblockTube).held().anyPush().when(isPushedAside).passTo(weapon().ramrodTubeObj);
    legs.go(unblockTube, blockTube).held().push(X).when(isTubeShut).placed(0.98f);
    legs.go(unblockTube, inDrum).held().push(X).when(isTubeOpen).placed(0.98f);
    legs.go(inDrum, unblockTube).atEnd().orFree();
}

void nagantRamrod::afterOnAllDetach() {
    beginOn(unblockTube);
}

bool nagantRamrod::isInDrum() const {
    return state == inDrum && travelled() < drumStop - 0.01f;
}

bool nagantRamrod::isBlocksDrum() const {
    return state == attached || (state == blockTube && travelled() < drumStop - 0.01f) || isInDrum();
}

void nagantDrum::describe(Legs& legs) {
    GatedCylinder::describe(legs);
    const Condition isClear([this] { return !weapon().ramrodObj->isBlocksDrum(); },
                            "the ejector's rod must be out of it");
    legs.also(inside, comingOff).when(isClear).when(!is(weapon().hammerObj, DoubleActionHammer::onSear));
    legs.also(loose, comingOff).when(isClear);
    legs.also(comingOff, loose).when(!game->isTurnedOver);
}

void nagantDrum::afterOnUpdate() {
    GatedCylinder::afterOnUpdate();
    if (AttachedPhase == inside)
        setInCurrentBoundsPercentPosition(curveForward.at(handDriver->travelled()), ForwardBounds);
}
