/*
 * Builds the machine pistol's rules on those of a pistol with a fixed barrel: when the guard may
 * open, when the trigger fires on, and what its takedown steps ask for.
 */
#include "weapons/aps/game.h"

COMPONENT(APSGameController);

void APSGameController::describe() {
    FixedBarrelPistol::describe();
    keepSafe();
    const Condition isGuardOpen = is(triggerGuardObj, TriggerGuard::opened);
    triggerGuardObj->mayOpen = is(hammerObj, DoubleActionHammer::onSear);
    // The selector alone is not enough: each further shot waits until the weight is up again,
    // which sets the rate of fire.
    triggerObj->firesOnWhen =
        is(safetyObj, FireSelector::automatic) && [this] { return retarderObj->isUp(); };
    bar(triggerObj, isGuardOpen);
    // Let go half way it falls back onto the rails.
    slideObj->way().also(TippingSlide::tipping).spring(Spring::toStart(1));

    detachingSteps.also("slide off").by(off(slideObj)).wants({any(BulletFiredObj), any(triggerGuardObj)});
    detachingSteps.also("spring off").wants({isGuardOpen});
}
