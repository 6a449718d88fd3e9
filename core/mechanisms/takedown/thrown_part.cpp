#include "core/mechanisms/takedown/thrown_part.h"

#include "engine/scene/scene.h"

Spring ThrownPart::flight() const {
    return Spring::toEnd(blowOffSpeed).when([this] { return isBlownOff; });
}

void ThrownPart::flyOn() {
    if (isBlownOff) body()->setVelocity(normalised(moveDelta) * blowOffSpeed);
}

void ThrownPart::onCheckState() {
    DetailDetachable::onCheckState();
    if (!isBlownOff) return;
    // It has left, something has stopped it, or a new game has put it back.
    if (AttachedPhase == loose || way().isAtRearStop() || standsAt(moveBoundsObj)) isBlownOff = false;
}
