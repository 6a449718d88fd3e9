/*
 * Slides a part along one rail, which it leaves at the far end while held.
 */
#include "core/mechanisms/rail_part.h"

COMPONENT(RailPart);

void RailPart::describe(Legs& legs) {
    Leg& on = legs.leg(inside).named("attached").along(AttachedBounds).pose(fromAngle);
    if (homeSpeed > 0) on.spring(Spring::toStart(homeSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(inside, loose).held().atEnd().sound(soundOut);
    // Enters at 0.95, short of the end that would detach it.
    legs.go(loose, inside).held().overZone().placed(0.95f).sound(soundIn);
}
