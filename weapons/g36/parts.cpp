#include "weapons/g36/parts.h"

COMPONENT(g36Recoil);

void g36Recoil::describe(Legs& legs) {
    constexpr int kAlongBore = 0;
    static const Curve evenly({{0, 0}, {1, 1}});
    const Question isCompressed = [this] {
        return SpringEndObj->getInCurrentBoundsPercentPosition() < 0.99f;
    };
    const Condition isFree([this] { return !isPinned(); }, "something holds it");
    legs.leg(seated)
        .named("attached")
        .lever(kAlongBore, fromAngle, toAngle)
        .cams(SeatBounds, evenly)
        .spring(Spring::turnTo(fromAngle, 180));
    legs.leg(comingOff)
        .named("comingOff")
        .along(AttachedBounds)
        .pose(toAngle)
        .spring(flight())
        .spring(Spring::toEnd(1).when(isCompressed));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(seated, comingOff)
        .held()
        .atEnd()
        .push(X)
        .orDrawnOut()
        .when(isFree)
        .placed(0.05f)
        .sound(soundOut1);
    legs.go(comingOff, seated).held().atStart().placed(0).letGo().sound(soundIn2);
    legs.slidesOff(comingOff, soundOut2, soundIn1).when(isFree);
}
