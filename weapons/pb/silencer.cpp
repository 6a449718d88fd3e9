#include "weapons/pb/silencer.h"

#include "weapons/pb/game.h"

COMPONENT(pbSilencer);
COMPONENT(pbGasTube);

void pbSilencer::describe(Legs& legs) {
    TurnedPart::describe(legs);
    legs.also(loose, onRail).when([this] {
        return weapon().gasTubeObj->AttachedPhase == locked && weapon().silencerCoverObj->isLatched();
    });
}

void pbSilencer::DetachByFire() {
    if (AttachedPhase == onRail) blowOff();
}

void pbGasTube::describe(Legs& legs) {
    TurnedPart::describe(legs);
    const auto isGuardOpen = [this] { return weapon().triggerGuardObj->isOpen(); };
    legs.also(locked, onRail).when(isGuardOpen);
    legs.also(loose, onRail).when(isGuardOpen).when([this] { return weapon().isBarrelDressed(); });
}
