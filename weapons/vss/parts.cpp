#include "weapons/vss/parts.h"

COMPONENT(vssStriker);

void vssStriker::describe(Legs& legs) {
    workLeg(legs);
    legs.leg(comingOut).named("comingOut").along(PreAttachedBounds).pose(fromAngle).slidingHome(1);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    // Not at the very end: a hand that lifts it never goes quite straight up.
    legs.go(inside, comingOut).held().beyond(0.9f).push(Z).placed(0.1f);
    legs.go(comingOut, inside).atStart().orFree().placed(1);
    legs.drawnOff(comingOut, soundOut, soundIn);
}
