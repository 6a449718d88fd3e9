#include "core/mechanisms/action/lifted_slide.h"

COMPONENT(LiftedSlide);

void LiftedSlide::describe(Legs& legs) {
    Slide::describe(legs);
    legs.leg(lifting).named("lifting").along(LiftBounds).pose(fromAngle).spring(Spring::toStart(3));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // Not only at the very end: a finger that lifts it doesn't go straight up.
    const Vec3 outwards = leavesBackwards ? X : Z;
    legs.go(inside, lifting).held().beyond(0.95f).push(outwards).placed(0.1f).sound(soundOut1);
    legs.go(lifting, inside).atStart().orFree().placed(1).sound(soundIn2);
    legs.go(lifting, loose).held().atEnd().sound(soundOut2);
    legs.go(loose, lifting).held().overZone().placed(0.95f).sound(soundIn1);
}
