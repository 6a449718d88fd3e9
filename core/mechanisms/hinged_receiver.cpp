/*
 * Opens a receiver on its hinge once the back pin is out, and slides it off once it is fully open
 * and the front pin is out too. The pins are asked on the way off, not on the way back.
 */
#include "core/mechanisms/hinged_receiver.h"

COMPONENT(TakeDownPin);
COMPONENT(HingedReceiver);

void TakeDownPin::describe(Legs& legs) {
    legs.leg(closed).named("closed").along(moveBoundsObj).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(open).named("open").along(moveBoundsObj).pose(fromAngle).spring(Spring::toEnd(1));
    // No distance is asked for, so a touch is enough; `letGo` ends it, or the same touch would
    // send the pin back.
    legs.go(closed, open).held().letGo().sound(soundOut);
    legs.go(open, closed).held().letGo().sound(soundIn);
}

void TakeDownPin::afterOnAllDetach() {
    if (isOutAtStart) {
        beginOn(open, 1);
    } else {
        beginOn(closed);
    }
}

void HingedReceiver::describe(Legs& legs) {
    legs.leg(closed)
        .named("closed")
        .standing(AttachedBounds)
        .turning(fromAngle, blockedAngle)
        .spring(Spring::turnTo(fromAngle, 3600));
    legs.leg(open)
        .named("open")
        .standing(AttachedBounds)
        .turning(preOpenedAngle, toAngle)
        .spring(Spring::turnTo(toAngle, 45));
    legs.leg(slidingOff).along(AttachedBounds).pose(toAngle).spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // The inner lambda refers to the pin member itself, not to a copy, so it reads whichever pin
    // is set when the way is tried.
    const auto isOut = [](TakeDownPin*& pin) { return [&pin] { return pin->state == TakeDownPin::open; }; };
    // It enters at 0.03, above the 0.01 that closes it again.
    legs.go(closed, open).held().beyond(0.9f).when(isOut(pinBackObj)).placed(0.03f).sound(soundOpen);
    legs.go(open, closed).held().below(0.01f).placed(0).letGo().sound(soundClose);
    legs.go(open, slidingOff).held().beyond(0.99f).when(isOut(pinFrontObj));
    legs.go(slidingOff, open).held().atStart();
    legs.go(slidingOff, loose).held().atEnd().sound(soundOut);
    legs.go(loose, slidingOff).held().overZone().placed(0.99f).sound(soundIn);
}
