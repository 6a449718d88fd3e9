/*
 * Adds a guard step before the slide's in the stripping list and makes the slide step wait for a
 * shut guard.
 */
#include "weapons/pistols1/pm/game.h"

#include "weapons/pistols1/pm/firing_group.h"
#include "weapons/pistols1/pm/slide.h"

COMPONENT(PMGameController);

void PMGameController::describe() {
    // Goes first, since the calls below refer to the slide step by name.
    describeCommon("pm");
    const Condition isGuardShut = is(objSkoba, PM_skoba::close);
    detachingSteps.before("slide off", "guard opened")
        .clip("pm_disSkoba")
        .by(!isGuardShut)
        .wants({any(objBullet)});
    detachingSteps.also("slide off").by({off(objZatvor), isGuardShut});
}
