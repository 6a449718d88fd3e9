/*
 * Runs the bushing and the plug as two sets of phases that drive each other. Holding the locked
 * bushing draws the plug in; once it is pressed in, the bushing turns aside, and that lets the
 * plug spring out. On the way back the plug leads: pushed in far enough, it locks and puts the
 * bushing into its locked phase.
 */
#include "weapons/m1911a1/muzzle.h"

#include "core/parts/legs.h"

COMPONENT(m1911BarrelBushing);
COMPONENT(m1911RecoilPlug);

void m1911BarrelBushing::describe(Legs& legs) {
    constexpr float kTurningAside = 360;
    constexpr float kTurningBack = 540;
    constexpr int kAlongBore = 0;
    // Asked while the game runs, so the held bushing waits until the plug is more than 0.98 of its
    // way in.
    const auto isPlugPressedIn = [this] { return plug->isPressedIn(); };
    legs.leg(locked)
        .named("attached")
        .standing(AttachedBounds)
        .lever(kAlongBore, AttachedAngle, ReleasedAngle)
        .whileHeld(Spring::turnTo(ReleasedAngle, kTurningAside).when(isPlugPressedIn))
        .whileHeld(Spring::turnTo(AttachedAngle, kTurningAside))
        .spring(Spring::turnTo(AttachedAngle, kTurningBack));
    // With the guide still in, a held bushing stays at the released angle and never reaches the
    // end of this lever, from where it could come off.
    legs.leg(released)
        .named("released")
        .standing(AttachedBounds)
        .lever(kAlongBore, ReleasedAngle, RemovingAngle)
        .whileHeld(Spring::turnTo(RemovingAngle, kTurningAside).when(off(recoil)))
        .whileHeld(Spring::turnTo(ReleasedAngle, kTurningAside))
        .spring(Spring::turnTo(ReleasedAngle, kTurningBack));
    legs.leg(onRail).named("onRail").along(AttachedBounds).pose(RemovingAngle).spring(Spring::toStart(1));
    legs.leg(loose).loose(DetachedBounds).pose(RemovingAngle);

    legs.go(locked, released).held().atEnd().anyPush().sound(soundRelease);
    legs.go(released, onRail).held().atEnd().anyPush().placed(0.05f);
    legs.go(onRail, released).atStart().letGo().sound(soundLock);
    legs.drawnOff(onRail, soundOut, soundIn);
}

void m1911RecoilPlug::describe(Legs& legs) {
    constexpr float kSpeed = 0.3f;
    constexpr float kSpringsOut = 2;
    constexpr float kLocksBelow = 0.1f;
    // Moves the plug towards its relaxed place rather than to the end of its way, so it stays on
    // the guide until it is drawn off.
    const auto onSpring = [this] { return way().nextTowards(relaxedAt, kSpringsOut); };
    legs.leg(locked)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toEnd(kSpeed).when(held(bushing) && in(bushing)))
        .spring(Spring::toStart(kSpeed));
    legs.leg(released)
        .named("released")
        .along(PreAttachedBounds)
        .on(recoil->object)
        .pose(fromAngle)
        .driven(onSpring);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(locked, released).anyPush().when(is(bushing, m1911BarrelBushing::released)).placed(0);
    // At 0.05 of its way the held plug locks, at 0.15 it doesn't yet. It must take the bushing
    // along, as the game bars the bushing from the hand while the plug is released.
    legs.go(released, locked).held().below(kLocksBelow).placed(0).letGo().sound(soundLock).then([this] {
        bushing->way().take(m1911BarrelBushing::locked);
    });
    legs.drawnOff(released, soundOut, soundIn);
}
