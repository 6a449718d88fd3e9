/*
 * Both parts keep the inherited legs of a turned part and only add conditions to them, read from
 * the other parts of the pistol.
 */
#include "weapons/pb/silencer.h"

#include "weapons/pb/game.h"

COMPONENT(pbSilencer);
COMPONENT(pbGasTube);

void pbSilencer::describe(Legs& legs) {
    TurnedPart::describe(legs);
    legs.also(loose, onRail)
        .when({[this] {
                   return weapon().gasTubeObj->AttachedPhase == locked &&
                          weapon().silencerCoverObj->isLatched();
               },
               "the gas tube and its cover must be in"});
}

void pbSilencer::DetachByFire() {
    // A locked silencer stays on and a loose one is left alone.
    if (AttachedPhase == onRail) blowOff();
}

void pbGasTube::describe(Legs& legs) {
    TurnedPart::describe(legs);
    const Condition isGuardOpen([this] { return weapon().triggerGuardObj->isOpen(); },
                                "the trigger guard must be open");
    const Condition isDressed([this] { return weapon().isBarrelDressed(); },
                              "the barrel's sleeves must be on");
    // The guard matters in both directions, but the sleeves only when the tube goes on, since they
    // lie under it.
    legs.also(locked, onRail).when(isGuardOpen);
    legs.also(loose, onRail).when(isGuardOpen).when(isDressed);
}
