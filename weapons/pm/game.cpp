#include "weapons/pm/game.h"

COMPONENT(PMGameController);

void PMGameController::describe() {
    FixedBarrelPistol::describe();
    keepSafe();
    detachingSteps.before("slide off", "guard opened")
        .by(is(triggerGuardObj, TriggerGuard::opened))
        .wants({any(BulletFiredObj)});
}
