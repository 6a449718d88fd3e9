#include "weapons/m1garand/parts.h"

#include <utility>

#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(m1garandRod);
COMPONENT(m1garandBolt);
COMPONENT(m1garandClip);
COMPONENT(m1garandFollower);
COMPONENT(m1garandRider);
COMPONENT(m1garandGuard);

// ---- Operating rod and bolt ----

void m1garandRod::describe(Legs& legs) {
    LiftedSlide::describe(legs);
    const Condition isFree = !held(this);
    legs.also(inside)
        .fallingHome(false)  // it is led forward in a step of its own
        .frontStop(openStop, (isFree && later(caughtWhen)) || later(clipPassesWhen))
        .spring(Spring::toEnd(1).when([this] { return isNearlyCaught(); }));
}

void m1garandRod::afterOnUpdate() {
    LiftedSlide::afterOnUpdate();
    const bool wasCaught = std::exchange(isCaught, isOpen() && caughtWhen());
    if (isCaught && !wasCaught) soundCtrl->PlaySound(soundCaught);
    if (wasCaught && !isCaught && touchedDown) soundCtrl->PlaySound(soundUncaught);
}

bool m1garandRod::isNearlyCaught() const {
    constexpr float kNearly = 0.08f;
    const bool isBefore = getOpenPercent() > openStop - kNearly && !isOpen();
    return isInside() && !isFireback && caughtWhen() && isCleared() && isBefore;
}

bool m1garandRod::isOpen() const {
    constexpr float kTouching = 1e-3f;
    return isInside() && getOpenPercent() > openStop - kTouching;
}

void m1garandBolt::describe(Legs& legs) {
    const auto isCarried = [this] { return operatingRod->isInside(); };
    const auto carriedTo = [this] {
        const float free = operatingRod->unlockingTravel;
        return (operatingRod->getOpenPercent() - free) / (1 - free);
    };
    legs.leg(inside).named("attached").along(AttachedBounds).driven(carriedTo, isCarried);
    legs.leg(comingOut).named("comingOut").along(OffBounds).pose(toAngle).slidingHome(2);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    const Condition isAlone = off(operatingRod);
    const Condition isLifted([this] { return isLedTo(object->parent()->rotation() * Z); },
                             "the hand must lift it");
    legs.go(inside, comingOut).held().below(0.15f).push(Z).when(isAlone).when(isLifted).placed(0.05f);
    legs.go(comingOut, inside).atStart().orFree().placed(0);
    legs.drawnOff(comingOut, soundOut, soundIn).when(isAlone);
}

void m1garandBolt::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase != inside) return;
    const float freed = operatingRod->isInside() ? operatingRod->getUnlockedPercent() : 1;
    object->setLocalEuler(glm::mix(fromAngle, toAngle, freed));
}

bool m1garandBolt::isBack() const {
    constexpr float kBack = 0.8f;
    return AttachedPhase == inside && travelled() > kBack;
}

// ---- Clip ----

void m1garandClip::describe(Legs& legs) {
    constexpr float kRises = 0.8f;  // by the follower under it
    const Condition isOpen([this] { return slide->isOpen(); }, "the action must be open");
    const Condition isSpent([this] { return isEmpty() && cartridge->state != BulletEmmiter::magazin; },
                            "it must be empty");
    const Condition isFreed([this] { return clipLatch->isPressedIn(); }, "its latch must be pressed");
    legs.leg(seated).named("attached").standing(AttachedBounds).pose(fromAngle);
    legs.leg(passing)
        .named("passing")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(flight())
        .spring(Spring::toEnd(1).when([this] { return way().progress() < kRises; }));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(seated, passing)
        .notHeld()
        .anyPush()
        .when(isOpen && (isSpent || isFreed))
        .placed(0.05f)
        .then([this] {
            // What waits for the bolt on top of it flies out by itself.
            if (cartridge->state == BulletEmmiter::magazin) cartridge->Emmit();
            blowOff();
        });
    legs.go(passing, seated).held().atStart().letGo().sound(soundIn2);
    legs.slidesOff(passing, soundOut, soundIn1).when(isOpen);
}

void m1garandClip::onGameStart() {
    DetailDetachable::onGameStart();
    secondsOut = 0;
    BulletsObj->Reload(game->isFiringGame() ? loadedToFire : 0);
    object->setActive(!game->startsStripped());
}

void m1garandClip::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    constexpr float kUntilNext = 1;
    const bool isAwaited = isOff() && !isFull() && game->isFiringGame();
    secondsOut = isAwaited ? secondsOut + kFrameTime / static_cast<float>(game->UpdateMultiplier) : 0;
    if (secondsOut < kUntilNext) return;
    onAllDetach();
    BulletsObj->ReloadAll();
    soundCtrl->PlaySound(soundReload);
}

// ---- Follower ----

float m1garandFollower::wanted() const {
    const bool isSprung = in(recoilGuide)();
    if (!clip->isInPlace()) return isSprung ? 1 : kHanging;
    const auto most = static_cast<float>(clip->BulletsObj->capacity());
    return isSprung ? 1 - static_cast<float>(clip->count()) / most : 0;
}

void m1garandFollower::describe(Legs& legs) {
    legs.leg(inside).named("attached").along(AttachedBounds).pose(fromAngle).driven([this] { return up; });
    legs.leg(comingOut).named("comingOut").along(OffBounds).pose(fromAngle).slidingHome(1);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(inside, comingOut).held().push(-Z).when(!in(recoilGuide)).placed(0.05f);
    legs.go(comingOut, inside).atStart().orFree().placed(kHanging);
    legs.drawnOff(comingOut, soundOut, soundIn);
}

void m1garandFollower::afterOnUpdate() {
    constexpr float kSpeed = 8;  // of its whole way, for each second
    up = moveTowards(up, wanted(), kSpeed * kFrameTime * game->TimeScale);
    DetailDetachable::afterOnUpdate();
}

void m1garandRider::afterOnUpdate() {
    RailPart::afterOnUpdate();
    if (AttachedPhase == inside)
        object->setLocalEuler(glm::mix(fromAngle, toAngle, follower->height() * (1 - travelled())));
}

// ---- Trigger guard ----

void m1garandGuard::describe(Legs& legs) {
    LockLever::describe(legs);
    // The hand that opens it pulls on.
    legs.also(locked, open).passTo(nullptr).then([this] {
        if (freesHousing()) ToggleTouchToOther(triggerHousing);
    });
    const Condition isDrawnDown([this] { return isLedTo(object->parent()->rotation() * -Z); },
                                "the hand must draw it down");
    legs.go(open, open)
        .held()
        .atEnd()
        .push(-Z)
        .when(isDrawnDown)
        .when(later(freesHousing))
        .passTo(triggerHousing);
}

void m1garandGuard::afterOnUpdate() {
    if (touchedDown && handsOnTo()) ToggleTouchToOther(triggerHousing);
    LockLever::afterOnUpdate();
}
