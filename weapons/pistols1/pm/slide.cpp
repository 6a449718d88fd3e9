#include "weapons/pistols1/pm/slide.h"

#include "weapons/pistols1/pm/game.h"

COMPONENT(PM_zatvor);

void PM_zatvor::describe(Legs& legs) {
    preattachAngle = fromAngle + Vec3(0, 1, 0);
    const auto recoils = [this] { return isFireBack; };
    const auto hasSpring = [this] { return weapon().objVozvrat->state != PM_vozvrat::detached; };
    const auto hasNoSpring = [this] { return weapon().objVozvrat->state == PM_vozvrat::detached; };
    const auto isGuardOpen = [this] { return weapon().objSkoba->state == PM_skoba::open; };
    const auto onRails = [&](int number, Object*& path) -> Leg& {
        return legs.leg(number)
            .along(path)
            .pose(fromAngle)
            .spring(Spring::toEnd(8).slowed().when(recoils))
            .spring(Spring::toStart(4).slowed().when(hasSpring));
    };

    onRails(closed, attachedBlockedBounds).named("closed").countsAs(attached);
    onRails(attached, attachedBounds).named("attached");
    onRails(attached_zaderzka, attachedZaderzkaBounds).named("attached_zaderzka");
    onRails(preattached_move, preAttachedBounds).named("preattached_move");
    legs.leg(preattached_rotate)
        .named("preattached_rotate")
        .along(preAttachedBounds)
        .turning(preattachAngle, toAngle)
        .spring(Spring::turnTo(toAngle, 720).when([this, hasSpring] {
            return object->localEuler().y > middleAngle.y && hasSpring();
        }));
    legs.leg(predetached)
        .named("predetached")
        .along(preDetachedBounds)
        .pose(toAngle)
        .spring(Spring::toEnd(3).when(hasSpring));
    legs.leg(detached).named("detached").loose(detachedBounds).pose(toAngle);

    legs.go(attached, attached_zaderzka).atEnd().sound(soundVzvod);
    legs.go(closed, attached)
        .atEnd()
        .when([this] { return weapon().objPredohr->state != PM_predohr::hold; })
        .then([this] {
            weapon().objSpusk->razobsitelIsOn |= weapon().objSpusk->FireAnglePercent > 0;
            if (weapon().objPredohr->touchedDown) weapon().objPredohr->onTouchUp();
        });
    legs.go(attached, closed).atStart().sound(soundRelease);
    legs.go(attached_zaderzka, attached)
        .atStart()
        .when([this] { return weapon().objZaderjka->isZaderjkaReleased(); })
        .posed()
        .then([this] {
            if (weapon().objSkoba->state == PM_skoba::close) game->moveAttachingProgress(2);
        });
    legs.go(attached_zaderzka, preattached_move).atEnd().when(isGuardOpen);
    legs.go(preattached_move, attached_zaderzka).atStart();
    legs.go(preattached_move, preattached_rotate).atEnd().push(Z).sound(soundDisconnect).then([this] {
        returnCartridge();
    });
    legs.go(preattached_rotate, preattached_move).atStart().orFree().sound(soundConnect);
    legs.go(preattached_rotate, predetached).atEnd().push(X).orFree().posed();
    legs.go(predetached, preattached_rotate)
        .atStart()
        .push(-X)
        .push(-Z)
        .when([this] { return weapon().objKurok->state == PM_kurok::boevoy_vzvod; })
        .then([this] { returnCartridge(); });
    const auto tellItIsOff = [this] {
        if (weapon().objSkoba->state == PM_skoba::close) game->moveDetachingProgress(4);
    };
    legs.go(predetached, detached).past(WithoutSpringDetachPoint).push(X).when(hasNoSpring).then(tellItIsOff);
    legs.go(predetached, detached).atEnd().push(X).when(hasSpring).then(tellItIsOff).then([this] {
        if (!touchedDown) body()->addImpulse(object->parent()->right() * flyOffImpulse);
    });
    legs.go(detached, predetached).overZone(WithoutSpringDetachPoint).push(-X).when(hasNoSpring).posed();
    legs.go(detached, predetached)
        .overZone(WithSpringDetachPoint)
        .push(-X)
        .when([this] { return weapon().objVozvrat->state == PM_vozvrat::attached; })
        .posed()
        .then([this] { weapon().objVozvrat->AttachByZatvor(); });
}

void PM_zatvor::onStart() {
    StatefulPart::onStart();
    onFirePosition = false;
}

void PM_zatvor::onAllDetach() {
    beginOn(detached);
    onFirePosition = isFireBack = false;
}

void PM_zatvor::onAllAttach() {
    beginOn(closed);
    onFirePosition = true;
    isFireBack = false;
}

void PM_zatvor::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    StatefulPart::onTouchDown(touch_position, pivot_point, touchIndex);
    isFireBack = false;
}

void PM_zatvor::Fire() {
    if (onFirePosition) isFireBack = true;
}

void PM_zatvor::onUpdate() {
    StatefulPart::onUpdate();
    onFirePosition = way().current().number == closed;
}

void PM_zatvor::beforeCheck() {
    if (isFireBack && !touchedDown) endRecoil();
    restOnSlideStop();
    if (state != attached) return;
    moveCartridge();
    weapon().objKurok->rotateByZatvor();
}

void PM_zatvor::endRecoil() {
    const bool isGuardOpen = weapon().objSkoba->state == PM_skoba::open;
    if (isGuardOpen && standsAt(preDetachedBounds)) {
        changeLeg(*way().at(preattached_rotate));
        returnCartridge();
        object->setLocalEuler(wrongFireAngle);
    } else if (isGuardOpen || !standsAt(preAttachedBounds)) {
        return;
    }
    isFireBack = false;
    shakerObj->Shake(!game->rootDetail->isFlipped);
}

void PM_zatvor::restOnSlideStop() {
    // With the spring out nothing draws the slide along when the guard frees it.
    const bool isPushedByGuard = state == attached_zaderzka && !touchedDown &&
                                 weapon().objSkoba->touchedDown &&
                                 weapon().objVozvrat->state == PM_vozvrat::detached;
    const Vec3 stop = attachedZaderzkaBounds->position();
    if (isPushedByGuard && getLocalRelativePosition(object->position(), stop).x < 0)
        object->setPosition(stop);

    const bool isAtStop = standsAt(attachedZaderzkaBounds);
    if (stayOnZaderjka == isAtStop) return;
    stayOnZaderjka = isAtStop;
    if (!isAtStop) weapon().objZaderjka->setUpZaderjka();
}

void PM_zatvor::moveCartridge() {
    PM_BulletEmmiter& cartridge = *weapon().BulletEmmiterObj;
    const PM_magazin& magazine = *weapon().objMagazin;
    const auto faceTo = [&](const Object* point) {
        return getLocalRelativePosition(BulletPos->position(), point->position()).x;
    };
    const Object* lips = cartridge.magazinBounds->child(0);
    const bool hasCartridges = magazine.state == PM_magazin::attached && magazine.ammo_size > 0;
    if (cartridge.state == BulletEmmiter::magazin && faceTo(cartridge.magazinBounds) > 0)
        cartridge.OnZatvor();
    if (cartridge.state == BulletEmmiter::zatvor && faceTo(cartridge.zatvorBounds->child(0)) < 0)
        cartridge.Emmit();
    if (cartridge.state == BulletEmmiter::emmited && faceTo(lips) > 0 && hasCartridges &&
        !magazine.objPodavatel->pushedDownByZatvor) {
        cartridge.OnMagazin();
    }
    if (faceTo(lips) < 0 && hasCartridges) weapon().objMagazin->checkPodavatelPushed();
}

void PM_zatvor::returnCartridge() {
    if (weapon().BulletEmmiterObj->state != BulletEmmiter::magazin) return;
    if (weapon().objMagazin->state != PM_magazin::attached) return;
    weapon().BulletEmmiterObj->Unload();
    weapon().objMagazin->addOneBullet();
}
