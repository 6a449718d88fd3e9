/*
 * Ties the slide to the retarder and the guard to the hammer and trigger. As the slide leaves and
 * closes the battery it strikes the retarder, fully or by half depending on how it was moved. The
 * guard on each update limits its own opening by the hammer, then tells the trigger whether it is
 * held, and last moves its detent and spring end.
 */
#include "weapons/pistols1/aps/slide.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/aps/game.h"

COMPONENT(APS_zatvor);
COMPONENT(APS_skoba);
COMPONENT(APS_skoba_stopor);
COMPONENT(APS_skoba_stopor_spring_end);

void APS_zatvor::describe(Legs& legs) {
    BlowbackSlide::describe(legs);
    // Let go half way it falls back onto the rails.
    legs.also(preattached_rotate).spring(Spring::turnTo(preattachAngle, 720).when([this] {
        return hasSpring();
    }));
}

void APS_zatvor::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    BlowbackSlide::onTouchDown(touch_position, pivot_point, touchIndex);
    // Taking hold of a closed slide forgets an earlier stay on the slide stop.
    if (state == attached) fullZamedlitelStrike = false;
}

void APS_zatvor::onUpdate() {
    BlowbackSlide::onUpdate();
    if (state == attached_zaderzka) fullZamedlitelStrike = true;
}

void APS_zatvor::onLeaveBattery() {
    weapon().objZamedlitel->strikeDown(!touchedDown);
}

void APS_zatvor::onCloseBattery() {
    // A hard blow on closing needs a slide that is not held and has been on the slide stop since
    // it was last taken hold of when closed.
    weapon().objZamedlitel->strikeDown(!touchedDown && fullZamedlitelStrike);
}

void APS_skoba::describe(Legs& legs) {
    constexpr float kSpringSpeed = 10;
    closeAngle = fromAngle;
    farthestAngle = openAngle;
    legs.leg(close)
        .named("close")
        .turning(closeAngle, farthestAngle)
        .pose(closeAngle)
        .spring(Spring::turnTo(closeAngle, kSpringSpeed));
    legs.leg(open)
        .named("open")
        .turning(closeAngle, openAngle)
        .pose(openAngle)
        .spring(Spring::turnTo(openAngle, kSpringSpeed));

    legs.go(close, open).turnedTo(stateChangeAngle).posed().sound(SoundOpen).then([this] {
        // The trigger must return to releasedAngle, with the guard closed again, before it can
        // move the hammer.
        objSpusk->canMoveKurok = false;
    });
    legs.go(open, close).turnedShortOf(stateChangeAngle).posed().sound(SoundClose);
}

void APS_skoba::onUpdate() {
    const bool isCocked = weapon().objKurok->state == BlowbackHammer::boevoy_vzvod;
    // Set before the base update, so that the turn made there is limited by the hammer's present
    // state.
    farthestAngle = isCocked ? openAngle : blockedCloseAngle;
    BlowbackGuard::onUpdate();
    // The bound itself counts as closed, so a guard let down by PreOpenForTrubka() still holds the
    // trigger.
    objSpusk->holdBy(object->localEuler().y <= blockedCloseAngle.y);
    stoporObj->onUpdate();
}

void APS_skoba::PreOpenForTrubka() {
    if (state == close) object->setLocalEuler(blockedCloseAngle);
}

void APS_skoba_stopor::onUpdate() {
    LookToPointRotate(lookToObj->position());
    realSpringEndObj->onUpdate();
}

void APS_skoba_stopor_spring_end::onUpdate() {
    // The end follows the detent first and is then brought back into its own bounds.
    object->setPosition(virtualSpringEnd->position());
    keepInBounds();
}
