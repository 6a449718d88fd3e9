/*
 * Moves the bolt carrier, the bolt and the recoil spring in the receiver, and along their ways out
 * and back. Each is a set of phases with passages between them, and the conditions read the phases
 * of the other parts through weapon(). So they come out in the order spring, carrier, bolt, and go
 * back in the reverse one. While the carrier is on the rifle it drives the bolt.
 */
#include "weapons/assault/ak/action.h"

#include "engine/scene/scene.h"
#include "weapons/assault/ak/game.h"

COMPONENT(akSlide);
COMPONENT(akBolt);
COMPONENT(akRecoil);

// ---- Bolt carrier ----

void akSlide::describe(Legs& legs) {
    // The base comes first: the passages below start from the phase inside, for which no leg is
    // laid here.
    Slide::describe(legs);
    legs.leg(lifted).named("lifted").standing(PreAttachedBounds).turning(liftedAngle, fromAngle);
    legs.leg(comingOut).named("comingOut").along(PreAttachedBounds).pose(liftedAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    // The spring must be out first. 0.7 lies between the limits of the next two passages, 0.95 to
    // go back in and 0.05 to come out, so neither is met at once.
    legs.go(inside, lifted)
        .held()
        .atEnd()
        .push(Z)
        .when([this] { return weapon().recoilObj->AttachedPhase == loose; })
        .placed(0.7f);
    legs.go(lifted, inside).held().beyond(0.95f).placed(1).sound(soundIn2);
    legs.go(lifted, comingOut).held().below(0.05f);
    legs.go(comingOut, lifted).held().atStart();
    legs.go(comingOut, loose).atEnd().sound(soundOut);
    // The bolt may be in the carrier or off, but not half way. Placed at 0.95 the carrier is just
    // short of the end, where it would come loose again.
    legs.go(loose, comingOut)
        .held()
        .overZone()
        .when([this] { return weapon().boltObj->AttachedPhase != akBolt::comingOut; })
        .when([this] { return weapon().coverObj->AttachedPhase == loose; })
        .when([this] { return weapon().recoilObj->AttachedPhase == loose; })
        .placed(0.95f)
        .sound(soundIn1);
}

bool akSlide::isSprung() const {
    return isWorking() && weapon().recoilObj->AttachedPhase == akRecoil::seated;
}

// The margin keeps a carrier that rests at its safe stop from counting: with a safeStop of 0.2,
// 0.205 isn't drawn back and 0.22 is.
bool akSlide::isDrawnBack() const {
    return AttachedPhase != loose && getOpenPercent() > safeStop + 0.01f;
}

void akSlide::endRecoil() {
    Slide::endRecoil();
    const bool isReceiverEmpty =
        weapon().recoilObj->AttachedPhase == loose && weapon().coverObj->AttachedPhase == loose;
    // With neither spring nor cover in the receiver, a carrier that ends its recoil at this place
    // goes on into lifted, half way between both of its passages.
    if (isReceiverEmpty && standsAt(AttachedBounds->child(0))) overrun(lifted, 0.5f);
}

// ---- Bolt ----

void akBolt::describe(Legs& legs) {
    constexpr float kSpeed = 0.5f;
    // While the carrier is on, its unlocked percent places the bolt. With the carrier off the
    // springs take over: a held bolt goes to the start, where it can come out, and one let go
    // returns to the end.
    legs.leg(inside)
        .named("attached")
        .along(LockedBounds)
        .tilting(0, fromAngle, toAngle)
        .driven([this] { return weapon().slideObj->getUnlockedPercent(); },
                [this] { return weapon().slideObj->AttachedPhase != loose; })
        .spring(Spring::toEnd(kSpeed))
        .whileHeld(Spring::toStart(kSpeed));
    legs.leg(comingOut).named("comingOut").along(AttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(fromAngle);

    const auto isCarrierOut = [this] { return weapon().slideObj->AttachedPhase == loose; };
    legs.go(inside, comingOut).held().atStart().when(isCarrierOut).placed(0.1f).sound(soundOut1);
    legs.go(comingOut, inside).atStart().letGo().sound(soundIn2);
    legs.go(comingOut, loose).atEnd().sound(soundOut2);
    legs.go(loose, comingOut).held().overZone().when(isCarrierOut).placed(0.95f).sound(soundIn1);
}

// ---- Recoil spring ----

void akRecoil::describe(Legs& legs) {
    // A hand on the cover presses the button that comes through its rear.
    const auto isPressed = [this] {
        return weapon().coverObj->touchedDown && weapon().coverObj->AttachedPhase != loose;
    };
    // Pressing moves it half way, so that alone doesn't reach the end, from which it could be
    // lifted.
    legs.leg(seated)
        .named("attached")
        .along(AttachedBounds)
        .pose(toAngle)
        .driven([] { return 0.5f; }, isPressed)
        .spring(Spring::toStart(1));
    legs.leg(lifted)
        .named("lifted")
        .standing(PreAttachedBounds)
        .turning(fromAngle, toAngle)
        .spring(Spring::turnTo(toAngle, 180));
    legs.leg(comingOut).named("comingOut").along(PreAttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(detachedAngle);

    legs.go(seated, lifted).held().atEnd().push(Z).placed(0.7f);
    legs.go(lifted, seated).beyond(0.95f).orFree().placed(1).letGo().sound(soundIn2);
    legs.go(lifted, comingOut).held().below(0.05f).sound(soundOut1);
    legs.go(comingOut, lifted).held().atStart();
    legs.go(comingOut, loose).atEnd().sound(soundOut2);
    legs.go(loose, comingOut)
        .held()
        .overZone()
        .when([this] { return weapon().coverObj->AttachedPhase == loose; })
        .when([this] {
            // The carrier has to be forward; drawn back it would stand where the spring goes in.
            return weapon().slideObj->AttachedPhase == akSlide::inside && !weapon().slideObj->isDrawnBack();
        })
        .placed(0.95f)
        .sound(soundIn1);
}

void akRecoil::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    // The end is first set out to its limit and then pushed back by the carrier. Without the reset
    // it would stay where the last push left it.
    SpringEndObj->setInCurrentBoundsPercentPosition(1);
    if (AttachedPhase != loose && weapon().slideObj->AttachedPhase == akSlide::inside)
        SpringEndObj->pushedToStart(slide2rodPusher);
}
