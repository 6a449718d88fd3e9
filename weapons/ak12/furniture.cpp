#include "weapons/ak12/furniture.h"

#include <algorithm>
#include <cmath>

#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(ak12GasTubeCap);
COMPONENT(ak12StockPlastic);
COMPONENT(ak12StockRubber);
COMPONENT(ak12Ring);

void ak12GasTubeCap::Fire() {
    if (isScrewedOn()) boltCarrier->Fire();
    onShot();
}

void ak12StockPlastic::afterOnUpdate() {
    if (touchedDown && !touchedDownByOther) ToggleTouchToOther(stock);
    SlidingStock::afterOnUpdate();
}

// ---- Butt pad ----

void ak12StockRubber::describe(Legs& legs) {
    constexpr float kLowestHeight = 1.5f;
    constexpr float kHighestHeight = 6.5f;
    highestClosed = (kHighestHeight - 0.5f) * step;
    const Condition isCaseHome(
        [this] { return cleaningKit->isOff() || cleaningKit->standsAt(cleaningKit->AttachedBounds); },
        "the cleaning kit must be home or out");
    // A hand that pushes it up stops where it is closed: only the next one takes it off.
    legs.leg(closed)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .rearStop(highestClosed, {[this] { return isLockedByThisHand; }, "this hand has just closed it"});
    legs.leg(lowered)
        .named("lowered")
        .along(AttachedBounds)
        .pose(fromAngle)
        .rearStop(blockedByCase, !isCaseHome);
    legs.leg(raised).named("raised").along(AttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(closed, lowered).below(kLowestHeight * step).orFree();
    legs.go(lowered, closed).beyond(kLowestHeight * step).orFree();
    legs.go(closed, raised).beyond(kHighestHeight * step).orFree().sound(soundRelease);
    legs.go(raised, closed).below(kHighestHeight * step).orFree().sound(soundPush);
    legs.drawnOff(raised, soundOut, soundIn).when(isCaseHome);
}

void ak12StockRubber::afterOnUpdate() {
    constexpr float kSpeed = 2;  // of its way, for each second
    DetailDetachable::afterOnUpdate();
    isLockedByThisHand = touchedDown && (isLockedByThisHand || AttachedPhase == lowered);
    const bool isLocking = AttachedPhase == closed || AttachedPhase == lowered;
    if (isLocking && !touchedDown) {
        const float now = getInCurrentBoundsPercentPosition();
        setInCurrentBoundsPercentPosition(
            moveTowards(now, std::round(now / step) * step, kSpeed * kFrameTime));
    }
    const float pressed = LockObj->getInCurrentBoundsPercentPosition();
    LockObj->setInCurrentBoundsPercentPosition(
        moveTowards(pressed, isLocking && touchedDown ? 1.0f : 0.0f, 5 * kFrameTime));
}

bool ak12StockRubber::isClearOfCase() const {
    const Legs::Place place = way().place();
    return place.leg->isLoose || (place.leg->number == lowered && place.fraction < blockedByCase);
}

void ak12Ring::afterOnUpdate() {
    SpringRotate(240 * kFrameTime, game->rootDetail->isFlipped ? toAngle : fromAngle);
}
