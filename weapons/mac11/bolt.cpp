/*
 * Adds to the moves of an open bolt a way out, from inside or onSear through takingOut to loose,
 * and two rear stops that shorten its travel.
 */
#include "weapons/mac11/bolt.h"

#include "engine/scene/scene.h"

COMPONENT(mac11Bolt);

void mac11Bolt::describe(Legs& legs) {
    OpenBolt::describe(legs);
    // canLeave is part of this so that a fitted handle shortens the travel only when the bolt
    // could otherwise come out.
    const Condition isHandleIn([this] { return canLeave() && !handle->isOff(); }, "its handle is in");
    for (const int leg : {inside, onSear}) {
        legs.also(leg).rearStop(safeTravel, later(isSafe));
        legs.also(leg).rearStop(handle->gap, isHandleIn);
    }
    legs.leg(takingOut).named("takingOut").along(TakeOutBounds).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    for (const int leg : {inside, onSear})
        legs.go(leg, takingOut).held().atEnd().when(later(canLeave));
    legs.go(takingOut, inside).atStart();
    legs.drawnOff(takingOut, soundOut, soundIn).when(later(canLeave));
}
