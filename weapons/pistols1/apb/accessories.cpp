/*
 * Describes how the silencer, the stock and the tube travel between their places, and what a shot
 * does to a silencer that is not fully on. The silencer has two homes, the barrel and the stock,
 * and passes through loose to get from one to the other. Turning matters as much as sliding:
 * several moves wait until a part has reached its angle. Touching the tube at rest, or bringing it
 * home, also asks the trigger guard to open for it.
 */
#include "weapons/pistols1/apb/accessories.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/apb/game.h"

COMPONENT(APB_glushak);
COMPONENT(APB_priklad);
COMPONENT(APB_trubka);
COMPONENT(APBFlameEmmiter);

namespace {

constexpr float kTwistSpeed = 720;

bool isTurnedTo(const Object& part, const Vec3& angles) {
    // Only the turn about z counts, rounded to whole numbers, so what a spring leaves over does
    // not matter: 89.8 matches 90, but 89.4 does not. Angles a full turn apart do not match.
    return roundEven(part.localEuler().z) == roundEven(angles.z);
}

}  // namespace

// ---- Silencer ----

bool APB_glushak::isTurnedFree() const {
    return isTurnedTo(*object, toAngle);
}

void APB_glushak::describe(Legs& legs) {
    const auto isFree = [this] { return isTurnedFree(); };
    legs.leg(attached)
        .named("attached")
        .along(attachedBounds)
        .pose(fromAngle)
        .spring(Spring::turnTo(fromAngle, kTwistSpeed));
    // The twist spring turns the silencer free, and the other one drives it off the end only while
    // the slide stands at its stop point with its spring attached.
    legs.leg(preattached)
        .named("preattached")
        .along(preAttachedBounds)
        .pose(toAngle)
        .spring(Spring::toEnd(1).when([this] {  // the slide pushes it along
            return weapon().objVozvrat->state == BlowbackSpring::attached &&
                   weapon().objZatvor->standsAt(ZatvorStoporPoint);
        }))
        .spring(Spring::turnTo(toAngle, kTwistSpeed));
    // The two legs on the stock take the stock's object as their base. The silencer is first
    // turned there, then slid along.
    legs.leg(priklad_rotate)
        .named("priklad_rotate")
        .on(weapon().objPriklad->object)
        .standing(prikladBounds)
        .turning(fromAngle, prikladDetachAngle);
    legs.leg(priklad_attach)
        .named("priklad_attach")
        .on(weapon().objPriklad->object)
        .along(prikladBounds)
        .pose(fromAngle)
        .spring(Spring::toEnd(1));
    legs.leg(loose).loose(detachedBounds).pose(detachedAngle);

    legs.go(attached, preattached).held().beyond(0.5f).sound(soundDisconnect);
    // Both ends of this leg ask for the free angle, so a silencer still twisting can neither seat
    // nor come off.
    legs.go(preattached, attached).atStart().when(isFree).sound(soundAttach).letGo();
    legs.go(preattached, loose).atEnd().when(isFree).sound(soundDetach);
    legs.go(loose, preattached)
        .overZone()
        .onceAway()
        .when([this] {
            // The barrel takes the silencer only with the slide on and the tube attached.
            const int slide = weapon().objZatvor->state;
            return slide != BlowbackSlide::detached && slide != BlowbackSlide::predetached &&
                   weapon().objTrubka->state == APB_trubka::attached;
        })
        .posed()
        .sound(soundConnect);
    // The pushes that put it on the stock, -X or Z, are the opposites of those that take it off,
    // so one drag does not do both.
    legs.go(loose, priklad_rotate).overZone(prikladBounds).push(-X).push(Z).placed(1).sound(soundConnect);
    legs.go(priklad_rotate, loose).atEnd().push(X).push(-Z).sound(soundDetach);
    legs.go(priklad_rotate, priklad_attach).atStart().push(Z).sound(soundAttach);
    legs.go(priklad_attach, priklad_rotate).atStart().push(-Z);
}

void APB_glushak::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    Object& latch = *objZashelka->object;
    const Object* rest = objZashelka->moveBoundsObj;
    const bool isPressed = touchedDown && AttachedPhase == attached;
    // Under a finger the latch jumps to its pressed place at once; otherwise it creeps back at 0.1
    // units a second.
    latch.setPosition(isPressed ? rest->child(0)->position()
                                : moveTowards(latch.position(), rest->position(), kFrameTime * 0.1f));
}

void APB_glushak::DetachByZatvor() {
    // The silencer is put at the far end of its path first, so that it becomes loose from there.
    object->setPosition(preAttachedBounds->child(0)->position());
    way().take(loose);
}

void APBFlameEmmiter::Fire() {
    // The type has to be set before the inherited Fire(), which makes the flash. A silencer that
    // is only preattached is thrown off after that; an attached one stays.
    flashType = objGlushak->isOnBarrel() ? Silencer : Default;
    FlameEmmiter::Fire();
    if (objGlushak->AttachedPhase == APB_glushak::preattached) objGlushak->DetachByZatvor();
}

// ---- Stock ----

void APB_priklad::describe(Legs& legs) {
    legs.leg(attached).named("attached").along(attachedBounds).pose(fromAngle).spring(Spring::toStart(1));
    legs.leg(preattached).named("preattached").along(preAttachedBounds).pose(fromAngle);
    legs.leg(detached).loose(detachedBounds).pose(toAngle);

    // The stock leaves its first leg only in a hand and at the very end; let go before that, it
    // springs back to the start.
    legs.go(attached, preattached).held().atEnd().sound(soundDisconnect);
    legs.go(preattached, attached).atStart().placed(0).sound(soundAttach).letGo();
    legs.go(preattached, detached).atEnd().sound(soundDetach);
    legs.go(detached, preattached).overZone().onceAway().posed().sound(soundConnect);
}

// ---- Tube ----

void APB_trubka::describe(Legs& legs) {
    // A held tube turns to toAngle and a released one turns back. At 540 a second, a turn of 90
    // takes a sixth of a second.
    legs.leg(attached)
        .named("attached")
        .along(attachedBounds)
        .pose(fromAngle)
        .spring(Spring::turnTo(fromAngle, 540))
        .whileHeld(Spring::turnTo(toAngle, 540));
    legs.leg(predetached).named("predetached").along(attachedBounds).pose(toAngle);
    legs.leg(detached).loose(detachedBounds).pose(toAngle);

    const auto openGuard = [this] { weapon().guard().PreOpenForTrubka(); };
    // A push does not draw the tube out until the hold has turned it all the way.
    legs.go(attached, predetached).held().push(X).when([this] { return isTurnedTo(*object, toAngle); });
    legs.go(predetached, attached).atStart().letGo().then(openGuard);
    legs.go(predetached, detached).atEnd();
    // The tube goes back on only while the slide is detached, so it has to be fitted before the
    // slide.
    legs.go(detached, predetached)
        .overZone()
        .onceAway()
        .posed()
        .when(is(weapon().objZatvor, BlowbackSlide::detached));
}

void APB_trubka::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    StatefulPart::onTouchDown(touch_position, pivot_point, touchIndex);
    // A tube that is already turned does not ask the guard again.
    if (isTurnedTo(*object, fromAngle)) weapon().guard().PreOpenForTrubka();
}
