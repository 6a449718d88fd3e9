/*
 * Moves the recoil spring, the trigger guard and the slide stop, each by what the slide is doing
 * at the time. The spring is a chain of legs and drives its free end from its own onUpdate. The
 * guard works out how far the slide lets it close before its base class moves it. The slide stop
 * keeps a wish, on or off, apart from its angle: setUpZaderjka or the player's hand sets the wish,
 * and onUpdate turns the lever towards it.
 */
#include "weapons/pistols1/blowback/frame_parts.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/blowback/game.h"

COMPONENT(BlowbackSpringEnd);
COMPONENT(BlowbackSpring);
COMPONENT(BlowbackSlideStop);

// ---- Recoil spring ----

void BlowbackSpring::describe(Legs& legs) {
    legs.leg(attached).named("attached").along(attachedBounds).pose(fromAngle);
    legs.leg(preattached).named("preattached").along(preattachedBounds).pose(fromAngle);
    legs.leg(detached).loose(detachedBounds).pose(toAngle);

    legs.go(attached, preattached).held().atStart().sound(soundDisconnect);
    legs.go(preattached, attached).atEnd().posed().sound(soundConnect);
    legs.go(preattached, detached).atStart().sound(soundRemove);
    legs.go(detached, preattached).overZone().when([this] { return canGoOn(); }).sound(soundPreattach);
}

bool BlowbackSpring::canGoOn() const {
    return weapon().objZatvor->state == BlowbackSlide::detached;
}

void BlowbackSpring::onStart() {
    StatefulPart::onStart();
    // The game does not move the free end by itself, so it is started from here.
    springEndObj->onStart();
}

void BlowbackSpring::onUpdate() {
    // Read before the base update, which can change the state: in the frame in which a dragged
    // spring comes loose, its end still counts as dragged.
    const bool isDragged = touchedDown && state != detached;
    StatefulPart::onUpdate();
    if (!isDragged) {
        springEndObj->onSpringTouchReleased();
    } else if (getLocalMoveDirection().x != 0) {
        springEndObj->onSpringTouched(*this);
    }
    // Under the slide only the seat could be reached, and nothing is to be grasped there.
    Collider& wholeSpring = *object->get<Collider>(1);
    wholeSpring.enabled = weapon().objZatvor->state == BlowbackSlide::detached || state == detached;
}

void BlowbackSpring::AttachByZatvor() {
    // beginOn replaces the state, so the old one is kept for reached.
    const int before = state;
    beginOn(attached, 1);
    reached(before);
}

void BlowbackSpringEnd::onStart() {
    DetailController::onStart();
    moveBoundsObj = squeezedBounds;
}

void BlowbackSpringEnd::onSpringTouchReleased() {
    const Vec3 forward = object->parent()->right() * kFrameTime * 10.0f;
    // With the slide off, the end creeps back to its free length at 10 units a second: forward if
    // it was squeezed, backward if it was stretched. With the slide on, it is set onto the slide's
    // point instead, once that point presses it in.
    if (weapon().objZatvor->state == BlowbackSlide::detached) {
        if (!standsAt(squeezedBounds))
            springMove(moveBoundsObj == squeezedBounds ? forward : -forward, fromAngle);
    } else if (weapon().objVozvrat->state != BlowbackSpring::detached) {
        const Vec3 pusher = weapon().objZatvor->VozvratPoint->position();
        if (getLocalRelativePosition(pusher, squeezedBounds->position()).x < 0) object->setPosition(pusher);
    }
}

void BlowbackSpringEnd::onSpringTouched(const BlowbackSpring& spring) {
    copyMove(spring);
    if (!standsAt(squeezedBounds)) return;
    // Where the two ranges meet, the direction of the pull picks the one to go on in. A pull
    // without x keeps the last one.
    const float push = getLocalMoveDirection().x;
    if (push > 0) moveBoundsObj = stretchBounds;
    if (push < 0) moveBoundsObj = squeezedBounds;
}

// ---- Trigger guard ----

float BlowbackGuard::getToZatvorPushPointAngle() {
    const int slide = weapon().objZatvor->state;
    if (slide != BlowbackSlide::preattached_rotate && slide != BlowbackSlide::preattached_move)
        return fromAngle.y;
    const Vec3 now = object->localEuler();
    // The guard is really turned to take the reading; its own angle is put back below, before
    // anything else can use it.
    turnPointTowards(pushedBySlidePoint, zatvorToSkobaPusherPoint->position());
    // Above its closed place the guard's angle would read as almost a full turn.
    const float opened = std::remainder(object->localEuler().y - fromAngle.y, 360.0f);
    object->setLocalEuler(now);
    // With a closed angle of 10, a reading of 40 gives 30 and a limit of 40; a reading of 355
    // gives -15, which is cut to 0, and the limit stays 10.
    return fromAngle.y + std::max(0.0f, opened);
}

void BlowbackGuard::onUpdate() {
    // Set before the base update, so that the guard is moved with the limit of this frame.
    closeAngle = {fromAngle.x, getToZatvorPushPointAngle(), fromAngle.z};
    StatefulPart::onUpdate();
}

void BlowbackGuard::onAllDetach() {
    DetailController::onAllDetach();
    beginOn(open);
}

// ---- Slide stop ----

void BlowbackSlideStop::onStart() {
    DetailController::onStart();
    onStopAngle = fromAngle;
    // One degree short of fully down. If toAngle.y is 30, this is 29, and isZaderjkaReleased needs
    // a reading that rounds to 30: 29.6 will do, 29.4 will not.
    offStopAngle = toAngle - Vec3(0, 1, 0);
}

void BlowbackSlideStop::onAllDetach() {
    state = off;
    DetailController::onAllDetach();
}

bool BlowbackSlideStop::isZaderjkaReleased() const {
    return roundEven(object->localEuler().y) > roundEven(offStopAngle.y);
}

bool BlowbackSlideStop::isInNotch() const {
    return zaderjkaZone->bounds().contains(zaderjkaPoint->position());
}

void BlowbackSlideStop::setUpZaderjka() {
    const BlowbackMagazine& magazine = *weapon().objMagazin;
    const bool isIn = magazine.state == BlowbackMagazine::attached;
    // It is switched on only by an empty magazine in the grip, whatever the slide does.
    if (state == off) {
        if (isIn && magazine.ammo_size == 0) state = on;
        return;
    }
    // A slide that rests on the stop keeps it on even when a full magazine goes in. It counts as
    // free only once it has left the stop, or with both the magazine out and the spring not
    // seated.
    const bool isSlideFree = !weapon().objZatvor->stayOnZaderjka ||
                             (!isIn && weapon().objVozvrat->state != BlowbackSpring::attached);
    if ((!isIn || magazine.ammo_size > 0) && isSlideFree) state = off;
}

void BlowbackSlideStop::onUpdate() {
    const int slide = weapon().objZatvor->state;
    // The click is armed again only when the lever has been down against the slide, so it sounds
    // once for each rise.
    if (roundEven(object->localEuler().y) == roundEven(offStopAngle.y)) isSoundOn = true;
    const bool isSlideAway = slide == BlowbackSlide::detached || slide == BlowbackSlide::predetached ||
                             slide == BlowbackSlide::preattached_rotate;
    const Vec3 stopAngle = isInNotch() || isSlideAway ? onStopAngle : offStopAngle;
    if (touchedDown) {
        Rotate(toAngle, stopAngle);
        const bool hasSpring = weapon().objVozvrat->state == BlowbackSpring::attached;
        // Raised by hand into the notch, it stays on after the finger lets go; otherwise the next
        // update would turn it back down.
        if (state == off && isInNotch() && !isZaderjkaReleased() && hasSpring) state = on;
    } else if (state == off) {
        SpringRotate(kFrameTime * 720, toAngle);
    } else {
        SpringRotate(kFrameTime * 720, stopAngle);
        const bool isUp = roundEven(object->localEuler().y) == roundEven(onStopAngle.y);
        if (isUp && isSoundOn && slide == BlowbackSlide::attached_zaderzka) {
            soundCtrl->PlaySound(soundOn);
            isSoundOn = false;
        }
    }
}
