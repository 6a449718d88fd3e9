#include "weapons/af/barrel.h"

COMPONENT(afBarrel);

constexpr float kReleased = 0.85f;  // with the bolt so far forward, the stop lets it go

void afBarrel::describe(Legs& legs) {
    const Condition isFree([this] { return !isBack(); }, "it is on its stop");
    constexpr float kNearStop = 0.5f;
    const auto place = [this] { return isOnStop ? 1 : drawn(); };
    legs.leg(seated)
        .named("attached")
        .along(LockedBounds)
        .pose(fromAngle)
        .driven(place, [this] { return isLed(); })
        .spring(Spring::toEnd(1).when(
            isFree && [this] { return canBeCaught() && (isThrustIn || travelled() > kNearStop); }))
        .spring(Spring::toStart(1).when(isFree));
    legs.leg(leaving).named("leaving").along(AttachedBounds).pose(fromAngle).slidingHome(1);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(seated, leaving).held().atStart().when(off(lock) && isFree).then([this] { isPutOn = false; });
    legs.go(leaving, seated).atStart().orFree().then([this] { isThrustIn = isPutOn && !touchedDown; });
    legs.drawnOff(leaving, soundOut, soundIn).then([this] { isPutOn = true; });
}

float afBarrel::drawn() const {
    return clamp01(slide->getOpenPercent() / lockedTravel);
}

bool afBarrel::canBeCaught() const {
    return drawn() >= kReleased;
}

bool afBarrel::isBack() const {
    const bool isForetold = slide->way().isForetold() && isLed();
    return isForetold ? drawn() >= (isOnStop ? kReleased : 1) : isOnStop;
}

bool afBarrel::isLed() const {
    return !lock->isOff() || (isOnStop && !slide->isOff());
}

void afBarrel::onCheckState() {
    DetailDetachable::onCheckState();
    if (AttachedPhase != seated) return;
    if (touchedDown || isOnStop) isThrustIn = false;
    const bool isCaught = isLed() ? drawn() >= 1 : canBeCaught() && way().isAtRearStop();
    if (!isOnStop && isCaught) {
        isOnStop = true;
        if (!isLed()) soundCtrl->PlaySound(soundCaught);
    }
    if (isOnStop && isLed() && drawn() < kReleased) {
        isOnStop = false;
        soundCtrl->PlaySound(soundReleased);
    }
}
