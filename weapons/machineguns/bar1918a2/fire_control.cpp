/*
 * Lets the selector and the disconnector decide when the trigger holds the sear, and turns the
 * sear to match.
 */
#include "weapons/machineguns/bar1918a2/fire_control.h"

#include <algorithm>

#include "core/game/game_controller.h"

COMPONENT(barSelector);
COMPONENT(barTrigger);
COMPONENT(barSear);

void barSelector::describe(Legs& legs) {
    restAt(legs, {{slow, "slow", &fromAngle}, {fast, "fast", &midAngle}, {safe, "safe", &toAngle}});
}

void barTrigger::afterOnStart() {
    OpenBoltTrigger::afterOnStart();
    blockedWhen = is(rateSelector, barSelector::safe);
    // On the slow rate a disconnected trigger holds the sear only while time runs and the buffer
    // is away from home; otherwise it holds it throughout.
    isSearHeld = Condition([this] {
        if (!isDisconnected) return false;
        return !isSlow() || (game->timeScaleLevel != 0 && !buffer->isHome());
    });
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
    // `connectsBelow` must not lie above `disconnectsAt`: a pull between them would switch the
    // state, and play a sound, on every update.
    isDisconnected = was ? triggeredPercent >= connectsBelow : triggeredPercent > disconnectsAt;
    if (was != isDisconnected) soundCtrl->PlaySound(isDisconnected ? soundDisconnect : soundConnect);
}

void barSear::afterOnUpdate() {
    DetailFixed::afterOnUpdate();
    setFromToAnglePercentRotation(1, trigger->letsGo() ? 1 : slide->getPressOnSear());
}
