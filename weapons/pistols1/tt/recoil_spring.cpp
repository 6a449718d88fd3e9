/*
 * Takes the recoil spring's guide out of the slide and back in, and moves the free end of the
 * spring. The guide passes from its seat through a tilting stretch to the way out, and each step
 * along it asks for a push along two axes. After the base class's update both parts may be placed
 * anew: the guide by the frame while the slide is on its rails, the spring's end by the bushing.
 */
#include "weapons/pistols1/tt/recoil_spring.h"

#include "weapons/pistols1/tt/game.h"

COMPONENT(ttRecoilGuide);
COMPONENT(ttRecoilSpring);

void ttRecoilGuide::describe(Legs& legs) {
    legs.leg(attached_on_slide)
        .named("attached_on_slide")
        .along(AttachedOnSlideBounds)
        .pose(toAngle)
        .spring(Spring::toStart(1));
    // The tilt runs from the pose in the seat to the pose on the way out, so the guide does not
    // jump where the legs meet.
    legs.leg(preattach)
        .named("preattach")
        .along(PreAttachedBounds)
        .tilting(1, toAngle, outAngle)
        .spring(Spring::toStart(1));
    // Let go at 0.6 of this leg it goes on out, at 0.4 it goes back in.
    legs.leg(predetached)
        .named("predetached")
        .along(PreDetachedBounds)
        .pose(outAngle)
        .spring(Spring::toEnd(1).when([this] { return getInCurrentBoundsPercentPosition() > 0.5f; }))
        .spring(Spring::toStart(1));
    legs.leg(detached).loose(DetachedBounds).pose(fromAngle);

    // It is drawn back and down at once.
    legs.go(attached_on_slide, preattach).beyond(0).push(-X).push(-Z);
    legs.go(preattach, attached_on_slide).atStart().push(X).push(Z).orFree().sound(soundConnect).letGo();
    legs.go(preattach, predetached).atEnd().push(-X).push(-Z);
    legs.go(predetached, preattach).atStart().push(X).push(Z);
    legs.go(predetached, detached).atEnd().push(-X).push(-Z).sound(soundDisconnect);
    legs.go(detached, predetached)
        .overZone()
        .onceAway()
        .push(X)
        .push(Z)
        .when([this] {
            // The barrel has to be seated before the guide can go in, which is also the order of
            // the assembly steps.
            return weapon().slideObj->state == ttSlide::detached &&
                   weapon().barrelObj->AttachedPhase == ttBarrel::attached_unmove;
        })
        .sound(soundIn);
}

void ttRecoilGuide::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (AttachedPhase == attached_on_slide && weapon().slideObj->isOnRails()) {
        object->setPosition(AttachedOnFramePoint->position());
    }
    // With the bushing on only the guide itself can be grasped.
    object->get<Collider>(1)->enabled =
        AttachedPhase == detached || weapon().bushingObj->AttachedPhase != ttBushing::attached;
}

void ttRecoilSpring::describe(Legs& legs) {
    legs.leg(0).along(moveBoundsObj).pose(toAngle).spring(Spring::toStart(1));
}

void ttRecoilSpring::afterOnUpdate() {
    DetailFixed::afterOnUpdate();
    if (weapon().recoilGuideObj->AttachedPhase != ttRecoilGuide::detached &&
        weapon().bushingObj->AttachedPhase == ttBushing::attached) {
        object->setPosition(SpringEndAttachedFixedPos->position());
        keepInBounds();
    } else if (getLocalRelativePosition(object->position(), SpringEndNoGoPoint->position()).x < 0) {
        // Ends the touch as if the finger had been lifted, which leaves the end to the leg's
        // spring.
        onTouchUp();
    }
}
