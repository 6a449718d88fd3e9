/*
 * The bolt and its dust cover are each described as legs, the places a part can be in, and the
 * moves between them. On each update the cover asks the bolt whether it is in the way. The answer
 * sets how far the cover may swing and, with the latch rule, whether it is thrown open.
 */
#include "weapons/p90/parts.h"

COMPONENT(p90Slide);
COMPONENT(p90DustCover);

void p90Slide::describe(Legs& legs) {
    Slide::describe(legs);
    legs.leg(onRail)
        .named("onRail")
        .along(PreAttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(2).when([this] { return isPushedHome(); }));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(inside, onRail).held().atStart();
    legs.go(onRail, inside).atStart().orFree();
    legs.drawnOff(onRail, soundOut, soundIn);
}

bool p90Slide::givesWay() const {
    const Legs::Place here = way().place();
    return here.leg->number == inside || (here.leg->number == onRail && here.fraction < fittedBelow);
}

// Inside, the bolt is in the way until it is drawn back as far as coverStop, and on the rail until
// it is pushed as far as pastCover. In any other phase it is never in the way.
bool p90Slide::isInWayOfCover() const {
    return AttachedPhase == inside
               ? getOpenPercent() < coverStop
               : AttachedPhase == onRail && getInCurrentBoundsPercentPosition(PreAttachedBounds) < pastCover;
}

void p90DustCover::describe(Legs& legs) {
    constexpr float kSpeed = 720;
    legs.leg(open).named("open").turning(fromAngle, limit).spring(Spring::turnTo(fromAngle, kSpeed));
    legs.leg(closed).named("closed").turning(fromAngle, toAngle).spring(Spring::turnTo(toAngle, kSpeed));
    legs.go(open, closed)
        .held()
        .turnedTo(toAngle)
        .when({[this] { return isLatchThere(); }, "its latch must be there"})
        .letGo()
        .sound(soundClose);
    legs.go(closed, open).held().below(0.97f).sound(soundOpen);
}

void p90DustCover::afterOnUpdate() {
    const bool isInWay = slide->isInWayOfCover();
    limit = isInWay ? blockedAngle : toAngle;
    // Open() acts only on a closed cover, so asking again on each update does no harm.
    if (isInWay || !isLatchThere()) Open();
    DetailFixed::afterOnUpdate();
}

void p90DustCover::Open() {
    if (state == closed) way().take(open);
}
