#include "weapons/af/barrel.h"

COMPONENT(afBarrel);

void afBarrel::describe(Legs& legs) {
    const Condition isFree([this] { return !isOnStop; }, "it is on its stop");
    const auto place = [this] { return isOnStop ? 1 : drawn(); };
    legs.leg(seated)
        .named("attached")
        .along(LockedBounds)
        .pose(fromAngle)
        .driven(place, [this] { return isLed(); })
        .spring(Spring::toStart(1).when(isFree));
    legs.leg(leaving).named("leaving").along(AttachedBounds).pose(fromAngle).slidingHome(1);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(seated, leaving).held().atStart().when(off(lock) && isFree);
    legs.go(leaving, seated).atStart().orFree();
    legs.go(leaving, loose).held().atEnd().sound(soundOut);
    legs.go(loose, leaving).held().overZone().placed(0.95f).sound(soundIn);
}

float afBarrel::drawn() const {
    return clamp01(slide->getOpenPercent() / lockedTravel);
}

bool afBarrel::isLed() const {
    return !off(lock)() || (isOnStop && !off(slide)());
}

void afBarrel::onCheckState() {
    constexpr float kReleased = 0.85f;
    DetailDetachable::onCheckState();
    if (AttachedPhase != seated) return;
    const bool isCaught = isLed() ? drawn() >= 1 : way().isAtRearStop();
    if (!isOnStop && isCaught) {
        isOnStop = true;
        if (!isLed()) soundCtrl->PlaySound(soundCaught);
    }
    if (isOnStop && isLed() && drawn() < kReleased) {
        isOnStop = false;
        soundCtrl->PlaySound(soundReleased);
    }
}
