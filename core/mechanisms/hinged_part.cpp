/*
 * Takes a part off in two movements, a turn about its hook and a slide along its path, and puts it
 * on in reverse. Closing and lifting overlap.
 */
#include "core/mechanisms/hinged_part.h"

void HingedPart::describe(Legs& legs) {
    legs.leg(closed)
        .named("attached")
        .standing(AttachedBounds)
        .turning(blockedAngle, toAngle)
        .pose(toAngle)
        .spring(Spring::turnTo(toAngle, 3600));
    legs.leg(lifted).named("lifted").standing(AttachedBounds).turning(fromAngle, toAngle);
    legs.leg(comingOff).named("comingOff").along(AttachedBounds).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(detachedAngle);

    // It enters at 0.8, short of the 0.9 that closes it, so it does not fall shut again at once.
    legs.go(closed, lifted).held().below(0.1f).placed(0.8f).sound(soundOut1);
    legs.go(lifted, closed).beyond(0.9f).orFree().placed(1).letGo().sound(soundIn2);
    legs.go(lifted, comingOff).held().below(0.05f);
    legs.go(comingOff, lifted).atStart();
    legs.go(comingOff, loose).atEnd().sound(soundOut2);
    legs.go(loose, comingOff).held().overZone().placed(0.95f).sound(soundIn1);
}
