/*
 * Gives the open bolt a further way out of the receiver, entered from rest or sear at the end of
 * its travel; canLeave is looked up late, because the game assigns it in its own describe().
 */
#include "weapons/m1928/actuator.h"

#include "engine/scene/scene.h"

COMPONENT(m1928Acturator);

void m1928Acturator::describe(Legs& legs) {
    OpenBolt::describe(legs);
    legs.leg(takingOut).named("takingOut").along(TakeOutBounds).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    for (const int leg : {inside, onSear})
        legs.go(leg, takingOut).held().atEnd().push(-Z).when(later(canLeave));
    legs.go(takingOut, inside).atStart();
    legs.drawnOff(takingOut, soundOut, soundIn).when(later(canLeave));
}
