/*
 * Describes how the Kedr's cover moves between latched, swung up and loose, with a spring that
 * turns it back to its closed angle.
 */
#include "weapons/smg1/pp91kedr/parts.h"

COMPONENT(pp91Cover);

void pp91Cover::describe(Legs& legs) {
    legs.leg(latched).named("attached").standing(AttachedBounds).pose(fromAngle);
    legs.leg(unlatched)
        .named("unlatched")
        .standing(AttachedBounds)
        .turning(fromAngle, toAngle)
        .spring(Spring::turnTo(fromAngle, 180));
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    // It starts at 0.1, above the 0.05 below which it would latch again at once.
    legs.go(latched, unlatched).held().push(Z).placed(0.1f).sound(soundClipOut1);
    legs.go(unlatched, latched).below(0.05f).orFree().placed(0).letGo().sound(soundClipIn2);
    legs.go(unlatched, loose).beyond(0.99f).orFree().sound(soundClipOut2);
    // Put at 0.95, it lies short of the 0.99 beyond which it comes off.
    legs.go(loose, unlatched).held().overZone(AttachedBounds).push(-Z).placed(0.95f).sound(soundClipIn1);
}
