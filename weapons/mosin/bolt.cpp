/*
 * Sets out the phases of the cocking piece and the firing pin and what lets them pass from one to
 * the next. Drawn back, the cocking piece turns to safe on a closed bolt, or turns free on one
 * that is out, from where it can be screwed off. The pin follows it through getPinPercent() and
 * can leave the bolt once the cocking piece is off.
 */
#include "weapons/mosin/bolt.h"

COMPONENT(MosinBoltHammer);
COMPONENT(MosinBoltFirepin);

namespace {

constexpr int kLengthwise = 0;

}  // namespace

// ---- Cocking piece ----

void MosinBoltHammer::describe(Legs& legs) {
    constexpr float kSliding = 1;  // units,
    constexpr float kScrewing = 0.05f;
    constexpr float kTurning = 360;       // and degrees for each second
    constexpr float kFreed = 0.05f;       // so far it is turned when it comes free,
    constexpr float kTurnedBack = 0.49f;  // and when it comes off safe
    const Condition isBoltOut = off(bolt);
    const Condition isBoltClosed([this] { return bolt->isLocked(); }, "the bolt must be closed");
    const Condition isConnected = in(connector);
    constexpr float kDrawn = 0.8f;  // so far it is drawn back when it turns
    // Half way it goes over.
    const Question isNearSafe = [this] { return way().progress() > 0.5f; };

    workLeg(legs);
    // Let go at 60% of the turn it goes on to safe, at 40% it turns back.
    legs.leg(presafety)
        .named("presafety")
        .lever(kLengthwise, fromAngle, safetyAngle)
        .spring(Spring::turnTo(safetyAngle, kTurning).when(isNearSafe))
        .spring(Spring::turnTo(fromAngle, kTurning));
    legs.leg(safety).named("safety").along(SafetyBounds).pose(safetyAngle).spring(Spring::toStart(kSliding));
    legs.leg(free).named("free").along(AttachedBounds).pose(freeAngle).spring(Spring::toStart(kSliding));
    legs.leg(screw)
        .named("screw")
        .along(ScrewBounds)
        .tilting(kLengthwise, freeAngle, detachedAngle)
        .whileHeld(Spring::toEnd(kScrewing))
        .spring(Spring::toStart(kScrewing));
    legs.leg(loose).loose(DetachedBounds).pose(detachedAngle);

    // Starts a little way into the turn but far below half, so without a hand turning it further
    // it falls back.
    legs.go(inside, presafety).held().atEnd().when(isBoltClosed).placed(kFreed);
    legs.go(presafety, inside).atStart().orFree().letGo();
    legs.go(presafety, safety).atEnd().orFree().letGo().sound(soundSafety);
    // Just under the half at which it would go over: let go here it turns back to fire. From 0.5
    // upwards it could spring to safe again.
    legs.go(safety, presafety).held().atEnd().placed(kTurnedBack).letGo().sound(soundUnsafety);

    legs.go(inside, free).held().beyond(kDrawn).when(isBoltOut).letGo().sound(soundFree);
    legs.go(free, inside).held().atEnd().when(isConnected).letGo().sound(soundAttach);
    // The connector decides the way: off, the piece goes on to the thread; on, it can go back into
    // the bolt.
    legs.go(free, screw).held().anyPush().when(off(connector)).placed(0).sound(soundScrew);
    // It is a hand that draws it home, though the connector is on by then.
    legs.go(screw, free).notHeld().atStart().then([this] { way().staysHere(); });
    legs.go(screw, loose).held().atEnd().anyPush().sound(soundOut);
    // Set at the far end of the thread and let go, so the spring screws it in. Without the pin in
    // the bolt there is nothing to screw it to.
    legs.go(loose, screw).held().overZone().when(in(firingPin)).placed(1).letGo().sound(soundIn);
}

float MosinBoltHammer::getPinPercent() const {
    // On the thread or off the gun, its place says nothing about the pin, which then stays at the
    // front of its way.
    return AttachedPhase == screw || isOff() ? 0 : getInCurrentBoundsPercentPosition(AttachedBounds);
}

// ---- Firing pin ----

void MosinBoltFirepin::describe(Legs& legs) {
    // No spring of its own: its place is the share given by the cocking piece, so drawing that
    // back takes the pin along.
    legs.leg(inside).named("attached").along(AttachedBounds).pose(fromAngle).driven([this] {
        return cockingPiece->getPinPercent();
    });
    legs.leg(predetached)
        .named("predetached")
        .along(PreDetachedBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // While the cocking piece is on, it holds the pin in.
    legs.go(inside, predetached).held().anyPush().when(off(cockingPiece)).placed(0);
    legs.go(predetached, inside).atStart().orFree();
    legs.drawnOff(predetached, soundOut, soundIn);
}
