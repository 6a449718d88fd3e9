/*
 * Runs the recoil spring, trigger guard, slide stop and extractor, of which the first three look
 * at the slide's state. The spring starts its free end itself and in its updates either hands it
 * the drag or lets it relax, then scales the coil to match. The slide stop is set by setUpZaderjka
 * from the magazine and slide, or by a finger in onUpdate, which also turns it.
 */
#include "weapons/pistols1/pm/frame_parts.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/pm/game.h"

COMPONENT(PM_vozvrat_spring_end);
COMPONENT(PM_vozvrat);
COMPONENT(PM_skoba);
COMPONENT(PM_zaderjka);
COMPONENT(PM_vybrasyvatel);

// ---- Recoil spring ----

void PM_vozvrat::describe(Legs& legs) {
    legs.leg(attached).named("attached").along(attachedBounds).pose(fromAngle);
    legs.leg(preattached).named("preattached").along(preattachedBounds).pose(fromAngle);
    legs.leg(detached).named("detached").loose(detachedBounds).pose(toAngle);

    legs.go(attached, preattached).held().atStart().sound(soundDisconnect);
    legs.go(preattached, attached).atEnd().posed().sound(soundConnect).attachingStep(1);
    legs.go(preattached, detached).atStart().sound(soundRemove).detachingStep(5);
    legs.go(detached, preattached)
        .overZone()
        .when([this] { return weapon().objZatvor->state == PM_zatvor::detached; })
        .sound(soundPreattach);
}

void PM_vozvrat::onStart() {
    StatefulPart::onStart();
    // The end has to be started before the free length is measured, since onUpdate divides by that
    // length.
    springEndObj->onStart();
    freeLength = glm::length(springEndObj->object->position() - coil->position());
}

void PM_vozvrat::onUpdate() {
    // Read before the base update, which can change the state: the frame in which the spring comes
    // off still counts as a drag.
    const bool isDragged = touchedDown && state != detached;
    StatefulPart::onUpdate();
    if (!isDragged) {
        springEndObj->onSpringTouchReleased();
    } else if (getLocalMoveDirection().x != 0) {
        springEndObj->onSpringTouched(*this);
    }
    const float length = glm::length(springEndObj->object->position() - coil->position());
    // Scaled along x alone: half the free length gives 0.5.
    coil->setLocalScale({length / freeLength, 1, 1});
    // Under the slide only the seat could be reached, and nothing is to be grasped there.
    Collider& wholeSpring = *object->get<Collider>(1);
    wholeSpring.enabled = weapon().objZatvor->state == PM_zatvor::detached || state == detached;
}

void PM_vozvrat::AttachByZatvor() {
    beginOn(attached, 1);
    game->moveAttachingProgress(1);
}

void PM_vozvrat_spring_end::onStart() {
    DetailController::onStart();
    moveBoundsObj = squeezedBounds;
}

// With the slide off, the end springs along the parent's x axis until it stands at squeezedBounds,
// one way or the other by the bounds chosen last. With the slide on, its VozvratPoint pushes the
// end along, unless the spring is detached.
void PM_vozvrat_spring_end::onSpringTouchReleased() {
    const Vec3 forward = object->parent()->right() * kFrameTime * 10.0f;
    if (weapon().objZatvor->state == PM_zatvor::detached) {
        if (!standsAt(squeezedBounds))
            springMove(moveBoundsObj == squeezedBounds ? forward : -forward, fromAngle);
    } else if (weapon().objVozvrat->state != PM_vozvrat::detached) {
        const Vec3 pusher = weapon().objZatvor->VozvratPoint->position();
        if (getLocalRelativePosition(pusher, squeezedBounds->position()).x < 0) object->setPosition(pusher);
    }
}

void PM_vozvrat_spring_end::onSpringTouched(const PM_vozvrat& spring) {
    copyMove(spring);
    // Away from squeezedBounds the bounds are kept, as they are on a push of 0.
    if (!standsAt(squeezedBounds)) return;
    const float push = getLocalMoveDirection().x;
    if (push > 0) moveBoundsObj = stretchBounds;
    if (push < 0) moveBoundsObj = squeezedBounds;
}

// ---- Trigger guard ----

void PM_skoba::describe(Legs& legs) {
    closeAngle = fromAngle;
    legs.leg(close)
        .named("close")
        .turning(closeAngle, openAngle)
        .pose(closeAngle)
        .spring(Spring::turnTo(closeAngle, 360));
    legs.leg(open)
        .named("open")
        .turning(closeAngle, openAngle)
        .pose(stateChangeAngle)
        .spring(Spring::turnTo(stateChangeAngle, 180));

    // Whatever it was before, where it is let go decides.
    for (const int from : {close, open}) {
        legs.go(from, open).onRelease().turnedTo(stateChangeAngle).sound(SoundOpen).detachingStep(3);
        // The slide tells which job this is: closing over an attached slide is assembly step 2,
        // closing with the slide off is stripping step 4, and in between neither counts.
        legs.go(from, close).onRelease().turnedShortOf(stateChangeAngle).sound(SoundClose).then([this] {
            if (weapon().objZatvor->state == PM_zatvor::attached) game->moveAttachingProgress(2);
            if (weapon().objZatvor->state == PM_zatvor::detached) game->moveDetachingProgress(4);
        });
    }
}

// Finds by trial how far the slide keeps the guard from closing: turns the guard to the slide's
// pusher, reads the y angle, then puts the guard back. The result is never below fromAngle.y, so
// with 0 there a trial of 8 gives 8 and one of -3 gives 0.
float PM_skoba::getToZatvorPushPointAngle() {
    const int slide = weapon().objZatvor->state;
    if (slide != PM_zatvor::preattached_rotate && slide != PM_zatvor::preattached_move) return fromAngle.y;
    const Vec3 now = object->localEuler();
    turnPointTowards(pushedBySlidePoint, zatvorToSkobaPusherPoint->position());
    const float pushed = object->localEuler().y;
    object->setLocalEuler(now);
    return std::max(fromAngle.y, pushed);
}

void PM_skoba::onUpdate() {
    closeAngle = {fromAngle.x, getToZatvorPushPointAngle(), fromAngle.z};
    StatefulPart::onUpdate();
    objSkobaPin->object->setPosition(SkobaPinPusher->position());
    objSkobaPin->keepInBounds();
}

void PM_skoba::onAllDetach() {
    DetailController::onAllDetach();
    beginOn(open);
}

// ---- Slide stop ----

void PM_zaderjka::onStart() {
    DetailController::onStart();
    onStopAngle = fromAngle;
    offStopAngle = toAngle - Vec3(0, 1, 0);
}

void PM_zaderjka::onAllDetach() {
    state = off;
    DetailController::onAllDetach();
}

// Compares whole degrees. With toAngle.y at 10 the off stop is 9: an angle of 9.2 rounds to 9 and
// is not released, 9.8 rounds to 10 and is.
bool PM_zaderjka::isZaderjkaReleased() const {
    return roundEven(object->localEuler().y) > roundEven(offStopAngle.y);
}

bool PM_zaderjka::isInNotch() const {
    return zaderjkaZone->get<Collider>()->bounds().contains(zaderjkaPoint->position());
}

// An empty magazine in the grip raises the stop. Once on, it goes off when the magazine is out or
// has cartridges and the slide no longer rests on it; with the magazine out and the spring not
// attached, a resting slide does not keep it on.
void PM_zaderjka::setUpZaderjka() {
    const PM_magazin& magazine = *weapon().objMagazin;
    const bool isIn = magazine.state == PM_magazin::attached;
    if (state == off) {
        if (isIn && magazine.ammo_size == 0) state = on;
        return;
    }
    const bool isSlideFree =
        !weapon().objZatvor->stayOnZaderjka || (!isIn && weapon().objVozvrat->state != PM_vozvrat::attached);
    if ((!isIn || magazine.ammo_size > 0) && isSlideFree) state = off;
}

void PM_zaderjka::onUpdate() {
    const int slide = weapon().objZatvor->state;
    // Arms the sound for one play. It is used up when the stop arrives under a held slide, so
    // staying there is silent.
    if (roundEven(object->localEuler().y) == roundEven(offStopAngle.y)) isSoundOn = true;
    const bool isSlideAway = slide == PM_zatvor::detached || slide == PM_zatvor::predetached ||
                             slide == PM_zatvor::preattached_rotate;
    const Vec3 stopAngle = isInNotch() || isSlideAway ? onStopAngle : offStopAngle;
    if (touchedDown) {
        Rotate(toAngle, stopAngle);
        const bool hasSpring = weapon().objVozvrat->state == PM_vozvrat::attached;
        if (state == off && isInNotch() && !isZaderjkaReleased() && hasSpring) state = on;
    } else if (state == off) {
        SpringRotate(kFrameTime * 720, toAngle);
    } else {
        SpringRotate(kFrameTime * 720, stopAngle);
        const bool isUp = roundEven(object->localEuler().y) == roundEven(onStopAngle.y);
        if (isUp && isSoundOn && slide == PM_zatvor::attached_zaderzka) {
            soundCtrl->PlaySound(soundOn);
            isSoundOn = false;
        }
    }
}

// ---- Extractor ----

void PM_vybrasyvatel::onUpdate() {
    const float step = kFrameTime * 1000 * game->TimeScale;
    if (isExtraction) {
        // The flag lasts one update: the extractor jumps to fromAngle, and later updates turn it
        // back at the game's time scale.
        object->setLocalEuler(fromAngle);
        isExtraction = false;
    } else {
        SpringRotate(step, toAngle);
    }
}
