/*
 * Describes how the receiver cover, gas tube, cleaning rod, cleaning kit and bayonet go on and
 * come off. Cover and tube take their phases from HingedPart and add springs and conditions to
 * them; the other three lay out their own. The cover depends on the recoil spring and the carrier,
 * the tube on the carrier and its lever, and rod and bayonet on each other. The kit asks for no
 * other part, but moves its spring and the trap along with it.
 */
#include "weapons/assault/ak/furniture.h"

#include "engine/scene/scene.h"
#include "weapons/assault/ak/game.h"

COMPONENT(akCover);
COMPONENT(akGasTube);
COMPONENT(akGasTubeLock);
COMPONENT(akRamrod);
COMPONENT(akPenal);
COMPONENT(akBayonet);

// ---- Receiver cover ----

void akCover::describe(Legs& legs) {
    // Must come first, as also() below adds to what the base has laid out.
    HingedPart::describe(legs);
    const auto isHeldDown = [this] { return weapon().recoilObj->AttachedPhase == akRecoil::seated; };
    const auto isHalfClosed = [this] { return getFromToAnglePercentRotation(1) > 0.5f; };
    // At 0.6 of the way down the cover closes by itself if the recoil spring is seated, and swings
    // open if it isn't.
    legs.also(lifted)
        .spring(Spring::turnTo(toAngle, 180).when([isHeldDown, isHalfClosed] {
            return isHeldDown() && isHalfClosed();
        }))
        .spring(Spring::turnTo(fromAngle, 180));
    legs.also(lifted, closed).when(isHeldDown);
    // Carrier and spring may each be fully in or off, but not half way, where they would be under
    // the cover. With the spring off the cover goes on but doesn't close.
    legs.also(loose, comingOff).when([this] {
        const int carrier = weapon().slideObj->AttachedPhase;
        const int spring = weapon().recoilObj->AttachedPhase;
        return (carrier == akSlide::inside || carrier == loose) &&
               (spring == akRecoil::seated || spring == loose);
    });
}

// ---- Gas tube ----

void akGasTube::describe(Legs& legs) {
    HingedPart::describe(legs);
    // The same condition serves for lifting the tube and for putting it on, so the carrier must be
    // out and the lever open both times.
    const auto isFree = [this] {
        return weapon().slideObj->AttachedPhase == loose &&
               weapon().gasTubeLockObj->state == akGasTubeLock::open;
    };
    legs.also(lifted).spring(Spring::turnTo(fromAngle, 180));
    legs.also(closed, lifted).when(isFree);
    legs.also(comingOff, loose);
    legs.also(loose, comingOff).when(isFree);
}

// ---- Cleaning rod ----

void akRamrod::describe(Legs& legs) {
    legs.leg(seated).named("attached").along(AttachedBounds).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(drawn).named("drawn").along(AttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // The two limits differ so that the phase doesn't flicker: at 0.047 the rod stays seated or
    // drawn, whichever it was.
    legs.go(seated, drawn).beyond(0.05f).sound(soundOut1);
    legs.go(drawn, seated).below(0.045f).sound(soundIn2);
    legs.go(drawn, loose).atEnd().sound(soundOut2);
    legs.go(loose, drawn)
        .held()
        .overZone()
        .when([this] { return weapon().bayonetObj->AttachedPhase == loose; })
        .placed(0.95f)
        .sound(soundIn1);
}

// ---- Cleaning kit ----

void akPenal::describe(Legs& legs) {
    // Holding the kit presses it in to the end, where it is freed. Let go before that, it returns
    // to its seat.
    legs.leg(seated)
        .named("attached")
        .along(AttachedBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(0.4f))
        .spring(Spring::toStart(0.5f));
    // It comes in at 0.3 and the spring drives it up to 0.5; the rest of the way out is left to
    // the hand.
    legs.leg(comingOut)
        .named("comingOut")
        .along(PreAttachedBounds)
        .pose(fromAngle)
        .spring(Spring::toEnd(1).when([this] { return getInCurrentBoundsPercentPosition() < 0.5f; }));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(seated, comingOut).held().atEnd().placed(0.3f).sound(soundOut1);
    // It enters its seat pressed in to the end and let go, so its spring then brings it back to
    // rest.
    legs.go(comingOut, seated).held().atStart().placed(1).letGo().sound(soundIn2);
    legs.go(comingOut, loose).atEnd().sound(soundOut2);
    legs.go(loose, comingOut).held().overZone().placed(0.95f).sound(soundIn1);
}

void akPenal::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase == loose) {
        SpringObj->setInCurrentBoundsPercentPosition(0);
    } else {
        // The spring end follows the kit first and is then kept in its own bounds, so it stops
        // where the spring is at full length while the kit goes on.
        SpringObj->object->setPosition(object->position());
        SpringObj->keepInBounds();
    }
    // The trap turns at 720 degrees a second and stands open only while the kit is coming out;
    // with the kit seated or off it closes.
    LockObj->SpringRotate(720 * kFrameTime,
                          AttachedPhase == comingOut ? LockObj->toAngle : LockObj->fromAngle);
}

// ---- Bayonet ----

void akBayonet::describe(Legs& legs) {
    legs.leg(fitted).named("attached").along(AttachedBounds).pose(fromAngle).spring(Spring::toStart(0.3f));
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    legs.go(fitted, loose).held().atEnd().sound(soundOut);
    // A half drawn rod is in the way, while a seated one or none at all isn't. 0.99 puts the
    // bayonet just short of the end at which it comes off.
    legs.go(loose, fitted)
        .held()
        .overZone()
        .onceAway()
        .when([this] { return weapon().ramrodObj->AttachedPhase != akRamrod::drawn; })
        .placed(0.99f)
        .letGo()
        .sound(soundIn);
}
