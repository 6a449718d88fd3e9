/*
 * Adds the guard's conditions to the common blowback steps, which describeCommon() must have set
 * up first.
 */
#include "weapons/pistols1/aps/game.h"

COMPONENT(APSGameController);

void APSGameController::describe() {
    describeCommon("aps");
    const Condition isGuardOpen = is(objSkoba, BlowbackGuard::open);
    detachingSteps.also("slide off").wants({any(objBullet), any(objSkoba)});
    detachingSteps.also("spring off").wants({isGuardOpen});
    bar(objSpusk, isGuardOpen);
}
