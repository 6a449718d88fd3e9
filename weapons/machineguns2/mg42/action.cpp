/*
 * Moves the MG 42's carrier, buffer, barrel, cocking slide and bipod mount. The carrier is at the
 * centre: a shot that drives it takes the barrel back, and the cocking slide is pushed along with
 * it. If the buffer isn't locked at the end of the recoil, `isThrown` is set, and the carrier's
 * legs then carry it out of the receiver.
 */
#include "weapons/machineguns2/mg42/action.h"

#include "engine/scene/rigid_body.h"

COMPONENT(mg42Buffer);
COMPONENT(mg42Slide);
COMPONENT(mg42Barrel);
COMPONENT(mg42CockingSlide);
COMPONENT(mg42BipodsRoot);

void mg42Buffer::describe(Legs& legs) {
    TurnedPart::describe(legs);
    // With the recoil spring out nothing pushes the buffer, and it stays on its rail.
    legs.also(onRail).spring(Spring::toEnd(pushSpeed).when(!off(recoilSpring)));
}

void mg42Slide::describe(Legs& legs) {
    RearBolt::describe(legs);
    const Condition isFlying([this] { return isThrown; });
    legs.also(takingOut).spring(Spring::toEnd(thrownSpeed).when(isFlying));
    // Only for a carrier in flight that no hand holds; taken out by hand it leaves by the changes
    // of the base class.
    legs.go(takingOut, loose).notHeld().atEnd().when(isFlying).sound(soundOut).then([this] {
        // Physics takes over at the speed and in the direction the spring gave it, so the flight
        // goes on without a jerk.
        body()->setVelocity(normalised(moveDelta) * thrownSpeed);
        isThrown = false;
    });
}

void mg42Slide::afterOnAllAttach() {
    RearBolt::afterOnAllAttach();
    // A flight may be cut short by a reset. A flag left over would fling the carrier out the next
    // time it is drawn from its rail.
    isThrown = false;
}

void mg42Slide::afterOnAllDetach() {
    RearBolt::afterOnAllDetach();
    isThrown = false;
}

void mg42Slide::endRecoil() {
    RearBolt::endRecoil();
    if (buffer->AttachedPhase == mg42Buffer::locked) return;
    // A hand on the buffer must let go before it is blown off.
    if (buffer->touchedDown) buffer->onTouchUp();
    buffer->blowOff();
    // Both are needed: the phase puts the carrier on the way out, and the flag turns on the spring
    // and the change that take it to the end.
    isThrown = true;
    way().take(takingOut);
}

void mg42Barrel::describe(Legs& legs) {
    // Only a carrier driven by a shot takes the barrel along. Cocked by hand, it leaves the barrel
    // at 0, in its seat.
    legs.leg(seated).named("attached").along(RecoilBounds).pose(fromAngle).driven([this] {
        return boltCarrier->isFireback ? recoil.at(boltCarrier->getOpenPercent()) : 0;
    });
    legs.leg(comingOut).named("comingOut").along(AttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // The door is asked at each pull, not once when the legs are described. The barrel is placed
    // 0.1 along its way, clear of the start, where the next change would seat it again.
    legs.go(seated, comingOut)
        .held()
        .anyPush()
        .when([this] { return isFree(); })
        .placed(0.1f)
        .sound(soundOut1);
    legs.go(comingOut, seated).held().atStart().placed(0).letGo().sound(soundIn2);
    legs.go(comingOut, loose).held().atEnd().sound(soundOut2);
    legs.go(loose, comingOut)
        .held()
        .overZone()
        .when(Condition([this] { return isFree(); }, "the door must be open"))
        .placed(0.95f)
        .sound(soundIn1);
}

void mg42CockingSlide::describe(Legs& legs) {
    const Condition isFree([this] { return canLeave(); }, "carrier and buffer must be out");
    legs.leg(inSlot)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .clicking(soundForward, soundBack);
    // Let go halfway off, it slides back to its rail.
    legs.leg(comingOff)
        .named("comingOff")
        .along(PreAttachedBounds)
        .tilting(0, fromAngle, toAngle)
        .spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(inSlot, comingOff).held().atEnd().when(isFree);
    legs.go(comingOff, inSlot).held().atStart();
    legs.go(comingOff, loose).held().atEnd().sound(soundOut);
    legs.go(loose, comingOff).held().overZone().when(isFree).placed(0.95f).sound(soundIn);
}

void mg42CockingSlide::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    // The pusher rides on the carrier and so brings the handle back as that runs forward. A held
    // slide is left to the hand, and with the carrier out nothing pushes it.
    if (AttachedPhase == inSlot && boltCarrier->isInside() && !touchedDown) pushedToStart(handlePusher);
}

void mg42BipodsRoot::describe(Legs& legs) {
    const auto mount = [&](Phase is, const char* name, Object*& path) {
        legs.leg(is).named(name).along(path).tilting(1, fromAngle, toAngle).spring(Spring::toStart(1));
    };
    mount(inFront, "attached", AttachedFBounds);
    mount(atRear, "atRear", AttachedRBounds);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    // There is no change from one place to the other: the mount has to come off before it can go
    // on elsewhere.
    for (const Phase place : {inFront, atRear}) {
        legs.go(place, loose).held().atEnd().sound(soundOut);
        legs.go(loose, place).held().overZone().placed(0.95f).sound(soundIn);
    }
}
