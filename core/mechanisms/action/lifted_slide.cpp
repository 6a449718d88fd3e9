/*
 * Extends a slide's legs with the paths that lead it out of the weapon and with a loose leg, and
 * ties the way out and the way back in to the same end of its travel.
 */
#include "core/mechanisms/action/lifted_slide.h"

#include "core/mechanisms/takedown/winding_part.h"
#include "engine/scene/scene.h"

COMPONENT(LiftedSlide);

void LiftedSlide::describe(Legs& legs) {
    constexpr float kHomeSpeed = 3;
    constexpr float kDrawn = 0.85f;  // a hand that lifts it from there has drawn it far enough
    Slide::describe(legs);
    legs.also(inside).fallingHome();
    const std::vector<float> speeds(LiftBounds.size(), kHomeSpeed);
    const WindingWay way{LiftBounds, speeds, fromAngle, tippedAngle == kNoAngle ? fromAngle : tippedAngle};
    way.describe(legs, lifting).sound(soundOut2);
    legs.also(lifting).named("lifting");
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // With `kDrawn` at 0.85 a hand can lift it out beyond 0.85 of its travel, or below 0.15 where
    // the paths begin at the closed end.
    Transition& out = legs.go(inside, lifting).held().when(later(canLeave)).placed(0.1f).sound(soundOut1);
    (leavesClosed ? out.below(1 - kDrawn) : out.beyond(kDrawn)).onwards();
    legs.go(lifting, inside).atStart().orFree().placed(leavesClosed ? 0 : 1).sound(soundIn2);
    legs.go(loose, lastPath()).held().overZone().when(later(canLeave)).placed(0.95f).sound(soundIn1);
}
