/*
 * Decides how the rifle fires from how far the trigger is pulled. The selector limits the pull,
 * the trigger remembers whether it is disconnected and answers through `isSearHeld`, and the sear
 * and its block merely show what trigger and slide do.
 */
#include "weapons/bar1918a2/fire_control.h"

#include <algorithm>

#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(barSelector);
COMPONENT(barTrigger);
COMPONENT(barSear);

void barSelector::describe(Legs& legs) {
    restAt(legs, {{slow, "slow", &fromAngle}, {fast, "fast", &midAngle}, {safe, "safe", &toAngle}});
}

void barTrigger::afterOnStart() {
    OpenBoltTrigger::afterOnStart();
    safeWhen = is(rateSelector, barSelector::safe);
    // Disconnected but let back to `disconnectsAt` or less, the slide is caught. Pulled further it
    // is caught only in changed time scale, until the buffer is home.
    isSearHeld = [this] {
        if (!isDisconnected) return false;
        return !isSlow() || (game->timeScaleLevel != 0 && !buffer->isHome());
    };
}

Vec3 barTrigger::limitAngle() const {
    return rateSelector->state == barSelector::fast ? OnAutoAngle : OpenBoltTrigger::limitAngle();
}

void barTrigger::afterOnAllAttach() {
    OpenBoltTrigger::afterOnAllAttach();
    isDisconnected = false;
}

void barTrigger::afterOnUpdate() {
    OpenBoltTrigger::afterOnUpdate();
    const bool was = isDisconnected;
    // Two thresholds keep the state steady: by default it sets above 0.63 and clears below 0.1, so
    // at 0.4 it stays as it was.
    isDisconnected = was ? triggeredPercent >= connectsBelow : triggeredPercent > disconnectsAt;
    if (was != isDisconnected) soundCtrl->PlaySound(isDisconnected ? soundDisconnect : soundConnect);
}

void barSear::afterOnAllAttach() {
    DetailFixed::afterOnAllAttach();
    isBehindIt = isSearBlockOnShake = false;
    searBlockObj->setInCurrentBoundsPercentPosition(0);
}

void barSear::afterOnUpdate() {
    constexpr float kJolt = 10;  // of the block's way, for each second
    constexpr float kReturn = 5;
    DetailFixed::afterOnUpdate();
    const float press = slide->getPressOnSear();
    setFromToAnglePercentRotation(1, trigger->letsGo() ? 1 : press);

    const bool isCaught = slide->AttachedPhase == barSlide::onSear;
    // `isBehindIt` still holds the previous update's value here; set before this line, it could
    // never coincide with a press of 0.
    isSearBlockOnShake |= isCaught && isBehindIt && press <= 0 && !slide->touchedDown;
    isBehindIt = isCaught && press > 0;
    const float given = searBlockObj->getInCurrentBoundsPercentPosition();
    searBlockObj->setInCurrentBoundsPercentPosition(
        moveTowards(given, isSearBlockOnShake ? 1 : 0, (isSearBlockOnShake ? kJolt : kReturn) * kFrameTime));
    isSearBlockOnShake &= given < 1;
}
