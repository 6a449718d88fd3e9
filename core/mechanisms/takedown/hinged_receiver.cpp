#include "core/mechanisms/takedown/hinged_receiver.h"

COMPONENT(TakeDownPin);
COMPONENT(HingedReceiver);

void TakeDownPin::describe(Legs& legs) {
    legs.leg(closed).named("closed").along(moveBoundsObj).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(open).named("open").along(moveBoundsObj).pose(fromAngle).spring(Spring::toEnd(1));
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
    Leg& shut = legs.leg(closed).named("closed").turning(fromAngle, blockedAngle);
    shut.spring(Spring::turnTo(fromAngle, 3600));
    Leg& hanging = legs.leg(open).named("open").turning(preOpenedAngle, toAngle);
    hanging.spring(Spring::turnTo(toAngle, 45));

    legs.go(closed, open).held().beyond(0.9f).placed(0.03f).sound(soundOpen);
    legs.go(open, closed).held().below(0.01f).placed(0).letGo().sound(soundClose);
    if (pinBackObj) legs.also(closed, open).when(is(pinBackObj, TakeDownPin::open));
    if (!AttachedBounds) return;

    shut.standing(AttachedBounds);
    hanging.standing(AttachedBounds);
    legs.leg(slidingOff).along(AttachedBounds).pose(toAngle).spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.go(open, slidingOff).held().beyond(0.99f).when(is(pinFrontObj, TakeDownPin::open));
    legs.go(slidingOff, open).held().atStart();
    legs.go(slidingOff, loose).held().atEnd().sound(soundOut);
    legs.go(loose, slidingOff).held().overZone().placed(0.99f).sound(soundIn);
}
