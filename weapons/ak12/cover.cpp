#include "weapons/ak12/cover.h"

COMPONENT(ak12Cover);
COMPONENT(ak12CoverLock);

void ak12CoverLock::describe(Legs& legs) {
    constexpr float kDropSpeed = 1;
    legs.leg(closed)
        .named("closed")
        .standing(moveBoundsObj)
        .turning(fromAngle, toAngle)
        .spring(Spring::turnTo(fromAngle, 180));
    legs.leg(turned).named("turned").standing(moveBoundsObj).turning(fromAngle, toAngle);
    legs.leg(open)
        .named("open")
        .along(moveBoundsObj)
        .pose(toAngle)
        .whileHeld(Spring::toStart(kDropSpeed).when(in(cover)))
        .spring(Spring::toEnd(kDropSpeed));

    legs.go(closed, turned).held().beyond(0.3f);
    legs.go(turned, closed).held().below(0.2f).letGo().sound(soundClose2);
    legs.go(turned, open).held().beyond(0.8f).placed(0).letGo().sound(soundOpen);
    legs.go(open, turned).held().atStart().anyPush().when(in(cover)).placed(0.5f).sound(soundClose1);
}

void ak12Cover::describe(Legs& legs) {
    constexpr float kSpeed = 1;
    legs.leg(closed).named("attached").along(AttachedBounds).pose(toAngle).spring(Spring::toStart(kSpeed));
    legs.leg(lifted).named("unseated").along(AttachedBounds).pose(toAngle).spring(Spring::toEnd(kSpeed));
    legs.leg(comingOff)
        .named("comingOff")
        .along(PreAttachedBounds)
        .tilting(1, toAngle, fromAngle)
        .spring(Spring::toEnd(kSpeed));
    legs.leg(loose).loose(DetachedBounds).pose(detachedAngle);

    legs.go(closed, lifted).held().beyond(0.02f).placed(0.3f).sound(soundOut1);
    legs.go(lifted, closed).held().below(0.2f).placed(0).letGo().sound(soundIn2);
    legs.go(lifted, comingOff).atEnd();
    legs.go(comingOff, lifted).held().atStart();
    legs.slidesOff(comingOff, soundOut2, soundIn1)
        .when((in(boltCarrier) || off(boltCarrier)) && (in(recoilSpring) || off(recoilSpring)));
}

void ak12Cover::knock() {
    if (AttachedPhase == closed && coverLock->state == ak12CoverLock::open) way().take(lifted);
}
