/*
 * Defines how the operating rod and the recoil spring move. Each has a seated, a halfway and a
 * loose leg, and the transitions between them carry the conditions: the rod waits for the piston,
 * the recoil spring for whatever pins it.
 */
#include "weapons/assault3/g36/parts.h"

COMPONENT(g36OpRod);
COMPONENT(g36Recoil);

void g36OpRod::describe(Legs& legs) {
    constexpr float kAtRest = 0.1f;
    legs.leg(seated).named("attached").along(AttachedBounds).pose(fromAngle).spring(Spring::toStart(2));
    legs.leg(lifted).named("lifted").along(PreAttachedBounds).pose(toAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    const Condition isPistonAtRest(
        [this] {
            // A piston that is off passes at once. One that is in must be fully attached and
            // within the first tenth of its travel: 0.05 passes, 0.3 doesn't.
            return piston->AttachedPhase == loose ||
                   (piston->AttachedPhase == 0 && piston->getInCurrentBoundsPercentPosition() < kAtRest);
        },
        "the piston must be home");
    legs.go(seated, lifted).held().beyond(0.9f).push(Z).when(isPistonAtRest).sound(soundOut1);
    // Put back at 0.9 and let go, the rod is drawn home by the spring of its seated leg.
    legs.go(lifted, seated).held().atStart().when(isPistonAtRest).placed(0.9f).letGo().sound(soundIn2);
    legs.go(lifted, loose).held().atEnd().sound(soundOut2);
    legs.go(loose, lifted).held().overZone().placed(0.95f).sound(soundIn1);
}

void g36OpRod::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    // Only a seated rod with the piston in place is pushed.
    if (AttachedPhase == seated && piston->AttachedPhase == 0) pushedToEnd(Piston2OprodPusherPoint);
}

void g36Recoil::describe(Legs& legs) {
    constexpr int kAlongBore = 0;
    static const Curve evenly({{0, 0}, {1, 1}});
    // Below 0.99 the spring still pushes the part out; at 0.995 it has stopped.
    const Condition isCompressed(
        [this] { return SpringEndObj->getInCurrentBoundsPercentPosition() < 0.99f; });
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

    legs.go(seated, comingOff).held().atEnd().push(X).when(isFree).placed(0.05f).sound(soundOut1);
    legs.go(comingOff, seated).held().atStart().placed(0).letGo().sound(soundIn2);
    // Unlike the other transitions this one needs no hand, so the spring alone can throw the part
    // out, and it then flies on.
    legs.go(comingOff, loose).atEnd().sound(soundOut2).then([this] { flyOn(); });
    legs.go(loose, comingOff).held().overZone().when(isFree).placed(0.95f).sound(soundIn1);
}
