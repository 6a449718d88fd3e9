/*
 * Moves the silencer between the barrel, the hand and the wire stock, and lets a shot throw it off
 * when it is not locked. The legs give the places it can be in, the go lines what takes it from
 * one to the next. The flame emitter reads its phase at each shot and may end it.
 */
#include "weapons/apb/accessories.h"

#include "engine/scene/scene.h"
#include "weapons/apb/game.h"

COMPONENT(APB_glushak);
COMPONENT(APBFlameEmmiter);

namespace {

constexpr float kTwistSpeed = 720;

}  // namespace

// ---- Silencer ----

bool APB_glushak::isTurnedFree() const {
    // Both angles are rounded to whole degrees, so the turn need not end exactly: with toAngle.z
    // at 90, 89.6 counts as free and 89.4 does not.
    return roundEven(object->localEuler().z) == roundEven(toAngle.z);
}

void APB_glushak::describe(Legs& legs) {
    const Condition isFree([this] { return isTurnedFree(); }, "it must be turned free");
    legs.leg(attached)
        .named("attached")
        .along(attachedBounds)
        .pose(fromAngle)
        .spring(Spring::turnTo(fromAngle, kTwistSpeed));
    legs.leg(preattached)
        .named("preattached")
        .along(preAttachedBounds)
        .pose(toAngle)
        .spring(Spring::toEnd(1).when([this] {  // the slide pushes it along
            const TippingSlide& slide = *weapon().slideObj;
            return slide.AttachedPhase == TippingSlide::slidingOff && slide.way().isAtRearStop();
        }))
        .spring(Spring::turnTo(toAngle, kTwistSpeed));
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
    legs.leg(loose).loose(DetachedBounds).pose(detachedAngle);

    legs.go(attached, preattached).held().beyond(0.5f).sound(soundDisconnect);
    // Both ways out of this leg wait for the turn to finish, so a quick push cannot lock or free
    // it half turned.
    legs.go(preattached, attached).atStart().when(isFree).sound(soundAttach).letGo();
    legs.go(preattached, loose).atEnd().when(isFree).sound(soundDetach);
    legs.go(loose, preattached)
        .overZone()
        .when(in(weapon().objTrubka))
        .when(!is(weapon().slideObj, {TippingSlide::slidingOff, TippingSlide::loose}))
        .posed()
        .sound(soundConnect);
    // placed(1) starts it at prikladDetachAngle; turned back to fromAngle, it passes on to
    // priklad_attach, whose spring takes it home.
    legs.go(loose, priklad_rotate).overZone(prikladBounds).push(X).push(Z).placed(1).sound(soundConnect);
    legs.go(priklad_rotate, loose).atEnd().push(-X).push(-Z).sound(soundDetach);
    legs.go(priklad_rotate, priklad_attach).atStart().push(Z).sound(soundAttach);
    legs.go(priklad_attach, priklad_rotate).atStart().orOnwards().push(-Z);
}

void APB_glushak::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    Object& latch = *objZashelka->object;
    const Object* rest = objZashelka->moveBoundsObj;
    const bool isPressed = touchedDown && AttachedPhase == attached;
    // Pressed, the latch jumps to the end of its way; released, it creeps back.
    latch.setPosition(isPressed ? rest->child(0)->position()
                                : moveTowards(latch.position(), rest->position(), kFrameTime * 0.1f));
}

void APB_glushak::DetachByZatvor() {
    // take(loose) goes round the conditions above, so the silencer is first put where it would
    // leave the barrel by hand.
    object->setPosition(preAttachedBounds->child(0)->position());
    way().take(loose);
}

void APBFlameEmmiter::Fire() {
    // Chosen while the silencer is still on: after DetachByZatvor isOnBarrel() is false, and this
    // shot would flash as Default.
    flashType = objGlushak->isOnBarrel() ? Silencer : Default;
    FlameEmmiter::Fire();
    if (objGlushak->AttachedPhase == APB_glushak::preattached) objGlushak->DetachByZatvor();
}
