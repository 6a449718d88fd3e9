/*
 * Leads the stock between its two locked places, off the weapon and back on. The legs say how it
 * moves in each phase, and the changes between them say when it passes on. `canLock` ties them
 * together: it decides whether the stock is caught at the outer place or runs through it.
 */
#include "weapons/mac11/stock.h"

#include "engine/scene/scene.h"

COMPONENT(mac11Stock);

void mac11Stock::describe(Legs& legs) {
    constexpr float kSnap = 1;
    const Condition locks([this] { return canLock; }, "it must have been drawn past its lock");
    const Condition isNearlyOut([this] { return travelled() > 0.95f; }, "it is nearly out");
    const Condition isNearlyBack([this] { return travelled() < 0.1f; }, "it is nearly back");
    legs.leg(drawnOut).named("attached").along(DrawBounds).pose(fromAngle).spring(Spring::toStart(kSnap));
    legs.leg(pushedIn).named("pushedIn").along(PushBounds).pose(fromAngle).spring(Spring::toStart(kSnap));
    legs.leg(sliding)
        .named("sliding")
        .along(PushBounds)
        .pose(fromAngle)
        .spring(Spring::toEnd(kSnap).when(isNearlyOut));
    legs.leg(comingOff)
        .named("comingOff")
        .along(DrawBounds)
        .pose(fromAngle)
        .spring(Spring::toStart(kSnap).when(isNearlyBack));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // Both ways out of the outer place begin right beside it. Without clearing the flag the stock
    // would be caught again at once.
    const auto free = [this] { canLock = false; };
    legs.go(drawnOut, comingOff).held().beyond(0.01f).then(free);
    legs.go(drawnOut, sliding).held().atStart().then(free);
    legs.go(pushedIn, sliding).held().beyond(0.01f);
    legs.go(sliding, pushedIn).atStart().letGo().sound(soundLock);
    legs.go(sliding, drawnOut).atEnd().when(locks).letGo().sound(soundLock);
    legs.go(sliding, comingOff).atEnd().when(!locks);
    legs.go(comingOff, drawnOut).atStart().when(locks).letGo().sound(soundLock);
    legs.go(comingOff, sliding).atStart().when(!locks);
    legs.drawnOff(comingOff, soundOut, soundIn);
}

void mac11Stock::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    // Sliding, the stock must be back below 0.85 of the push path, and coming off, past half of
    // the draw path, before the lock catches again. At 0.9 of the push path it still runs through.
    const bool isAway = (AttachedPhase == sliding && travelled() < 0.85f) ||
                        (AttachedPhase == comingOff && travelled() > 0.5f);
    if (!touchedDown || isAway) canLock = true;
}
