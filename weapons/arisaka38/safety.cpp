/*
 * Leads the knob through its phases on the bolt and off it. Each leg gives a phase its path, pose
 * and springs, and the passages after them say when one phase turns into another. Two branches
 * start from fire: with the bolt in and closed and the striker cocked the knob turns to safe, and
 * with the bolt out it unlocks and comes off. Both begin with pushing it in to the end, and the
 * place of the bolt decides between them.
 */
#include "weapons/arisaka38/safety.h"

COMPONENT(arisaka38Safety);

void arisaka38Safety::describe(Legs& legs) {
    constexpr int kAlongBore = 0;
    constexpr float kSliding = 1;    // units,
    constexpr float kTurning = 360;  // and degrees for each second
    constexpr float kFreed = 0.05f;  // so far it is turned when it comes free
    const Condition isBoltOut = off(bolt);
    const Condition isCocked([this] { return striker->isCocked; }, "the striker must be cocked");
    const Condition isBoltClosed([this] { return bolt->getLift() < 0.05f; }, "the bolt must be closed");
    // Half way it goes over.
    const Question isNearSafe = [this] { return way().progress() > 0.5f; };

    // Held on a bolt that is out, it goes in by itself at 0.5 units a second; let go, it comes
    // back at 1.
    legs.leg(fire)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(kSliding / 2).when(isBoltOut))
        .spring(Spring::toStart(kSliding));
    // Let go at 0.6 of the turn it goes on to safe, at 0.4 back to fire.
    legs.leg(toggling)
        .named("toggling")
        .lever(kAlongBore, fromAngle, angleOnSafe)
        .spring(Spring::turnTo(angleOnSafe, kTurning).when(isNearSafe))
        .spring(Spring::turnTo(fromAngle, kTurning));
    // The knob springs back out while turned, so it must be pushed in to the end again before it
    // turns off safe.
    legs.leg(safe).named("safe").along(AttachedBounds).pose(angleOnSafe).spring(Spring::toStart(kSliding));
    legs.leg(unlocking)
        .named("unlocking")
        .lever(kAlongBore, fromAngle, angleOnDetach)
        .whileHeld(Spring::turnTo(angleOnDetach, kTurning))
        .spring(Spring::turnTo(fromAngle, kTurning));
    legs.leg(comingOff)
        .named("comingOff")
        .along(RemoveBounds)
        .pose(angleOnDetach)
        .spring(Spring::toEnd(kSliding));
    legs.leg(loose).loose(DetachedBounds).pose(angleOnDetach);

    // Placed a little into the turn, it doesn't at once meet atStart(), which would lead back to
    // fire.
    legs.go(fire, toggling).held().atEnd().when(!isBoltOut && isCocked && isBoltClosed).placed(kFreed);
    legs.go(fire, unlocking).held().atEnd().when(isBoltOut).sound(soundOut1);
    legs.go(toggling, safe).atEnd().orFree().letGo().sound(soundOnSafe);
    legs.go(toggling, fire).atStart().orFree().letGo().sound(soundOnFire);
    legs.go(safe, toggling).held().atEnd();
    legs.go(unlocking, comingOff).held().atEnd().anyPush().placed(0.1f);
    legs.go(unlocking, fire).notHeld().atStart();
    legs.go(comingOff, unlocking).held().atStart().letGo().sound(soundIn2);
    // A striker at 0.05 of its way counts as home, one at 0.2 doesn't.
    legs.slidesOff(comingOff, soundOut2, soundIn1)
        .when(isBoltOut)
        .when(Condition([this] { return striker->getAttachedPercent() < 0.1f; }, "the striker must be home"));
}
