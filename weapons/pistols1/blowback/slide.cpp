/*
 * Carries the slide through recoil and return, and along the way by which it comes off the frame
 * and goes on again. describe lays out the legs and their springs; a shot only sets isFireBack,
 * and the springs do the rest. In beforeCheck the slide ends its recoil, settles with the slide
 * stop, and then works the cartridge and the hammer from its position.
 */
#include "weapons/pistols1/blowback/slide.h"

#include "weapons/pistols1/blowback/game.h"

#include "core/parts/root_detail.h"

void BlowbackSlide::describe(Legs& legs) {
    preattachAngle = fromAngle + Vec3(0, 1, 0);
    const auto recoils = [this] { return isFireBack; };
    const auto isSprung = [this] { return hasSpring(); };
    const auto isGuardOpen = is(weapon().objSkoba, BlowbackGuard::open);
    // The straight legs share these springs: back while it recoils, forward while the recoil
    // spring is not detached. Without either, the slide stays where it is left.
    const auto onRails = [&](int number, Object*& path) -> Leg& {
        return legs.leg(number)
            .along(path)
            .pose(fromAngle)
            .spring(Spring::toEnd(recoilSpeed).slowed().when(recoils))
            .spring(Spring::toStart(springSpeed).slowed().when(isSprung));
    };

    onRails(closed, attachedBlockedBounds).named("closed").countsAs(attached);
    onRails(attached, attachedBounds).named("attached");
    onRails(attached_zaderzka, attachedZaderzkaBounds).named("attached_zaderzka");
    onRails(preattached_move, preAttachedBounds).named("preattached_move");
    legs.leg(preattached_rotate)
        .named("preattached_rotate")
        .along(preAttachedBounds)
        .turning(preattachAngle, toAngle)
        .spring(Spring::turnTo(toAngle, 720).when([this] {
            return object->localEuler().y > middleAngle.y && hasSpring();
        }));
    legs.leg(predetached)
        .named("predetached")
        .along(preDetachedBounds)
        .pose(toAngle)
        .spring(Spring::toEnd(3).when(isSprung));
    legs.leg(detached).loose(detachedBounds).pose(toAngle);

    legs.go(attached, attached_zaderzka).atEnd().sound(soundVzvod);
    // The safety holds the slide shut. Once the slide has left, the lever is barred, so a finger
    // still on it is made to let go.
    legs.go(closed, attached).atEnd().when([this] { return !weapon().safety().isOn(); }).then([this] {
        weapon().objSpusk->disconnect();
        onLeaveBattery();
        if (weapon().safety().touchedDown) weapon().safety().onTouchUp();
    });
    legs.go(attached, closed).atStart().sound(soundRelease).then([this] { onCloseBattery(); });
    // Forward from here it passes only when the slide stop is down; until then it rests at the
    // start of this leg.
    legs.go(attached_zaderzka, attached)
        .atStart()
        .when([this] { return weapon().objZaderjka->isZaderjkaReleased(); })
        .posed();
    legs.go(attached_zaderzka, preattached_move).atEnd().when(isGuardOpen);
    legs.go(preattached_move, attached_zaderzka).atStart();
    // A cartridge on the lips goes back before the slide is turned off the rails, and again when
    // it is turned on.
    legs.go(preattached_move, preattached_rotate).atEnd().push(Z).sound(soundDisconnect).then([this] {
        returnCartridge();
    });
    legs.go(preattached_rotate, preattached_move).atStart().orFree().sound(soundConnect);
    legs.go(preattached_rotate, predetached).atEnd().push(X).orFree().posed();
    legs.go(predetached, preattached_rotate)
        .atStart()
        .push(-X)
        .push(-Z)
        .when(is(weapon().objKurok, BlowbackHammer::boevoy_vzvod))
        .then([this] { returnCartridge(); });
    legs.go(predetached, detached).past(WithoutSpringDetachPoint).push(X).when([this] {
        return !hasSpring();
    });
    // With the spring still on, it must reach the very end, and flies off unless it is held in the
    // hand.
    legs.go(predetached, detached)
        .atEnd()
        .push(X)
        .when([this] { return hasSpring() && standsAt(WithSpringDetachPoint); })
        .then([this] {
            if (!touchedDown) body()->addImpulse(object->parent()->right() * flyOffImpulse);
        });
    legs.go(detached, predetached)
        .overZone(WithoutSpringDetachPoint)
        .push(-X)
        .when([this] { return !hasSpring() && canGoOn(); })
        .posed();
    // A spring that is only preattached fits neither way on: it counts as a spring for the way
    // above, and is not seated for this one. The slide then stays off until the spring is seated
    // or removed.
    legs.go(detached, predetached)
        .overZone(WithSpringDetachPoint)
        .push(-X)
        .when([this] { return weapon().objVozvrat->state == BlowbackSpring::attached && canGoOn(); })
        .posed()
        .then([this] { weapon().objVozvrat->AttachByZatvor(); });
}

bool BlowbackSlide::hasSpring() const {
    return weapon().objVozvrat->state != BlowbackSpring::detached;
}

void BlowbackSlide::onStart() {
    StatefulPart::onStart();
    onFirePosition = false;
}

void BlowbackSlide::onAllDetach() {
    beginOn(detached);
    onFirePosition = isFireBack = false;
}

void BlowbackSlide::onAllAttach() {
    beginOn(closed);
    onFirePosition = true;
    isFireBack = false;
}

void BlowbackSlide::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    StatefulPart::onTouchDown(touch_position, pivot_point, touchIndex);
    // A hand on the slide ends the recoil, without the kick.
    isFireBack = false;
}

void BlowbackSlide::Fire() {
    // A shot with the slide out of its closed place does not move it.
    if (onFirePosition) isFireBack = true;
}

void BlowbackSlide::onUpdate() {
    StatefulPart::onUpdate();
    // Compared by the number of the leg, because the closed leg counts as attached and the state
    // cannot tell the two apart.
    onFirePosition = way().current().number == closed;
}

void BlowbackSlide::beforeCheck() {
    // The order matters: the recoil and the slide stop are settled in every state, while cartridge
    // and hammer follow the slide only on the legs that count as attached.
    if (isFireBack && !touchedDown) endRecoil();
    restOnSlideStop();
    if (state != attached) return;
    moveCartridge();
    weapon().objKurok->rotateByZatvor();
}

void BlowbackSlide::endRecoil() {
    if (standsAt(preAttachedBounds)) {
        stopRecoil();
    } else if (weapon().safety().isOn()) {
        isFireBack = false;  // put on while the pin was running: it holds the slide
    }
}

void BlowbackSlide::stopRecoil() {
    isFireBack = false;
    shakerObj->Kick();
}

void BlowbackSlide::restOnSlideStop() {
    const bool isAtStop = standsAt(attachedZaderzkaBounds);
    if (stayOnZaderjka == isAtStop) return;
    // Stored before the call below, which reads it: with the old value the slide would still seem
    // to rest on the stop, which could then not switch off over a loaded magazine.
    stayOnZaderjka = isAtStop;
    if (!isAtStop) weapon().objZaderjka->setUpZaderjka();
}

void BlowbackSlide::moveCartridge() {
    BulletEmmiter& cartridge = *weapon().BulletEmmiterObj;
    const BlowbackMagazine& magazine = *weapon().objMagazin;
    const auto faceTo = [&](const Object* point) {
        return getLocalRelativePosition(BulletPos->position(), point->position()).x;
    };
    const Object* lips = cartridge.magazinBounds->child(0);
    // Taken once, before the steps below, so the last check goes by the count from before a
    // cartridge was fed.
    const bool hasCartridges = magazine.state == BlowbackMagazine::attached && magazine.ammo_size > 0;
    // A cartridge goes round from magazine to slide to thrown out and back to the magazine. Each
    // test reads the state that the one above left, so a slide that moves far in one frame can
    // pass several steps in one call.
    if (cartridge.state == BulletEmmiter::magazin && faceTo(cartridge.magazinBounds) > 0)
        cartridge.OnZatvor();
    if (cartridge.state == BulletEmmiter::zatvor && faceTo(cartridge.zatvorBounds->child(0)) < 0)
        cartridge.Emmit();
    // The next one is fed only while the follower is not held down by the slide.
    if (cartridge.state == BulletEmmiter::emmited && faceTo(lips) > 0 && hasCartridges &&
        !magazine.objPodavatel->pushedDownByZatvor) {
        cartridge.OnMagazin();
    }
    if (faceTo(lips) < 0 && hasCartridges) weapon().objMagazin->checkPodavatelPushed();
}

void BlowbackSlide::returnCartridge() {
    if (weapon().BulletEmmiterObj->state != BulletEmmiter::magazin) return;
    if (weapon().objMagazin->state != BlowbackMagazine::attached) return;
    // Unloaded first, then counted: with 6 in the magazine and one on the lips, 7 are asked for.
    // In another state, or with the magazine out, nothing is returned, so no cartridge is counted
    // twice.
    weapon().BulletEmmiterObj->Unload();
    weapon().objMagazin->addOneBullet();
}
