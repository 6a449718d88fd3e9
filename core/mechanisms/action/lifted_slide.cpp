#include "core/mechanisms/action/lifted_slide.h"

#include "core/mechanisms/takedown/winding_part.h"
#include "engine/scene/scene.h"

COMPONENT(LiftedSlide);

void LiftedSlide::describe(Legs& legs) {
    constexpr float kHomeSpeed = 3;
    Slide::describe(legs);
    const std::vector<float> speeds(LiftBounds.size(), kHomeSpeed);
    const WindingWay way{LiftBounds, speeds, fromAngle, tippedAngle == kNoAngle ? fromAngle : tippedAngle};
    way.describe(legs, lifting).sound(soundOut2);
    legs.also(lifting).named("lifting");
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    Transition& out = legs.go(inside, lifting).held().when(later(canLeave)).placed(0.1f).sound(soundOut1);
    (leavesClosed ? out.atStart() : out.atEnd()).push(wayOut());
    legs.go(lifting, inside).atStart().orFree().placed(leavesClosed ? 0 : 1).sound(soundIn2);
    legs.go(loose, lastPath()).held().overZone().when(later(canLeave)).placed(0.95f).sound(soundIn1);
}

Vec3 LiftedSlide::wayOut() const {
    const Object& path = *LiftBounds.front();
    if (!path.child(0)) return Z;  // a mistake that the table tells
    const Vec3 way =
        glm::inverse(object->parent()->rotation()) * (path.child(0)->position() - path.position());
    const int axis = axisOf(way);
    Vec3 outwards(0);
    outwards[axis] = way[axis] > 0 ? 1.0f : -1.0f;
    return outwards;
}
