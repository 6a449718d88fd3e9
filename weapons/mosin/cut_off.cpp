#include "weapons/mosin/cut_off.h"

#include "engine/scene/scene.h"

COMPONENT(MosinEjector);

void MosinEjector::onAllAttach() {
    isHolding = false;
    count = magazine->ammo_size;
}

void MosinEjector::onUpdate() {
    constexpr float kSpeed = 10;  // of its way, for each second
    const bool hasGrown = magazine->ammo_size > count;
    // Out of an open magazine they fall at the bottom.
    const bool isTopGone = magazine->ammo_size < count && in(magazine->floorplate)();
    if (hasGrown || isTopGone) isHolding = isTopGone;
    count = magazine->ammo_size;
    if (isHolding && bolt->isInside() && bolt->isLocked()) {
        isHolding = false;
        const bool hasPressed = getInCurrentBoundsPercentPosition() > 0;  // a game may begin like that
        if (magazine->ammo_size > 0 && hasPressed) soundCtrl->PlaySound(soundAmmoRelease);
    }
    if (isHolding) cartridge->pressFromAbove(1);
    setInCurrentBoundsPercentPosition(
        moveTowards(getInCurrentBoundsPercentPosition(), isHolding ? 1.0f : 0.0f, kSpeed * kFrameTime));
}
