/*
 * Runs the slide as a set of legs along its rails and lets its place drive the hammer, the slide
 * stop and the cartridge. describe() sets the paths, springs and conditions; beforeCheck() notes
 * when the recoil ends and when the slide leaves its stop. After the base update, moveCartridge()
 * compares the breech face with fixed points to chamber, throw out or feed a round. isFireBack
 * links these: Fire() sets it, and the rear end, a touch or a full attach or detach clears it.
 */
#include "weapons/pistols1/tt/slide.h"

#include "weapons/pistols1/tt/game.h"

#include "core/parts/root_detail.h"

COMPONENT(ttSlide);

void ttSlide::describe(Legs& legs) {
    const auto recoils = [this] { return isFireBack; };
    const auto hasSpring = [this] {
        return weapon().recoilGuideObj->AttachedPhase == ttRecoilGuide::attached_on_slide &&
               weapon().bushingObj->AttachedPhase == ttBushing::attached;
    };
    const auto hasStop = !is(weapon().slideStopObj, ttSlideStop::detached);
    const auto hasNoStop = is(weapon().slideStopObj, ttSlideStop::detached);
    const auto onRails = [&](int number, Object*& path) -> Leg& {
        return legs.leg(number)
            .along(path)
            .pose(toAngle)
            .spring(Spring::toEnd(8).slowed().when(recoils))
            .spring(Spring::toStart(4).slowed().when(hasSpring));
    };

    // closed is number 5, one past attached_stoper, yet counts as attached_with_barrel. Code that
    // must tell the two apart has to ask for the leg's number, as isOnFirePosition() does.
    onRails(closed, attachedBlockedBounds).named("closed").countsAs(attached_with_barrel);
    onRails(attached_with_barrel, attachedWithBarrelBounds).named("attached_with_barrel");
    onRails(attached_without_barrel, attachedWithoutBarrelBounds).named("attached_without_barrel");
    onRails(attached_stoper, attachedStoperBounds).named("attached_stoper");
    legs.leg(predetached).named("predetached").along(preDetachedBounds).pose(toAngle);
    legs.leg(detached).loose(detachedBounds).pose(toAngle);

    legs.go(detached, predetached)
        .overZone()
        .onceAway()
        .push(-X)
        .push(-Z)
        .when([this] {
            return weapon().barrelObj->AttachedPhase == ttBarrel::attached_unmove &&
                   weapon().housingObj->state == ttHousing::attached;
        })
        .sound(soundConnect);
    legs.go(predetached, closed).atEnd();
    legs.go(predetached, detached).atStart().push(X).push(Z).sound(soundDisconnect);
    // This condition and the next are opposites: with the slide stop in, the slide can pass behind
    // the barrel but not leave forwards, and without it the reverse. Leaving forwards also calls
    // AttachUnMove(), as the way back on asks for a barrel in attached_unmove.
    legs.go(attached_with_barrel, attached_without_barrel).atEnd().when(hasStop);
    legs.go(closed, predetached).atStart().when(hasNoStop).then([this] {
        weapon().barrelObj->AttachUnMove();
    });
    legs.go(closed, attached_with_barrel).atEnd().when(!is(weapon().hammerObj, ttHammer::safety_locked));
    // Only a slide that runs home by itself, with its stop in, makes this sound; one guided by
    // hand stays silent.
    legs.go(attached_with_barrel, closed).atStart().then([this, hasStop] {
        if (!touchedDown && hasStop()) soundCtrl->PlaySound(soundRelease);
    });
    legs.go(attached_without_barrel, attached_with_barrel).atStart();
    legs.go(attached_without_barrel, attached_stoper).atEnd().sound(soundBack);
    legs.go(attached_stoper, attached_without_barrel).atStart().when([this] {
        return weapon().slideStopObj->isStoperReleased();
    });
}

void ttSlide::onAllDetach() {
    beginOn(detached);
    isFireBack = false;
}

void ttSlide::onAllAttach() {
    beginOn(closed);
    isFireBack = false;
}

void ttSlide::onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) {
    StatefulPart::onTouchDown(touch_position, pivot_point, touchIndex);
    isFireBack = false;
}

void ttSlide::onUpdate() {
    StatefulPart::onUpdate();
    moveCartridge();
}

void ttSlide::Fire() {
    if (state == attached_with_barrel) isFireBack = true;
}

void ttSlide::OnSlideStopPreConnect() {
    if (state == predetached || state == attached_with_barrel) beginOn(closed);
    if (weapon().barrelObj->AttachedPhase != ttBarrel::detached) weapon().barrelObj->AttachMove();
}

void ttSlide::beforeCheck() {
    if (isFireBack && !touchedDown && standsAt(attachedStoperBounds->child(0))) {
        isFireBack = false;
        shakerObj->Kick();
    }
    const bool wasOnStop = stayOnZaderjka;
    // Must be set before setUpStoper(), which reads it: once the slide has left the stop, a loaded
    // magazine no longer keeps the lever up.
    stayOnZaderjka = standsAt(attachedStoperBounds);
    if (wasOnStop && !stayOnZaderjka) weapon().slideStopObj->setUpStoper();
    if (isOnRails()) weapon().hammerObj->rotateBySlide();
}

void ttSlide::moveCartridge() {
    ttBulletEmmiter& cartridge = *weapon().BulletEmmiterObj;
    const ttMagazine& magazine = *weapon().magazineObj;
    // How far the breech face is ahead of a point. A slide that is off the frame may lie any way round.
    const auto faceTo = [&](const Object* point) {
        // Measured along the slide's own axis: with the axis along x, a face at 3 and a point at 5
        // give -2, so the face is behind the point.
        return glm::dot(BulletPusherPos->position() - point->position(), object->right());
    };
    if (state == detached) {
        if (cartridge.state == BulletEmmiter::zatvor && faceTo(BulletExtractPos2) < 0) cartridge.Emmit();
        return;
    }
    if (!isOnRails()) return;
    if (cartridge.state == BulletEmmiter::magazin && faceTo(cartridge.magazinBounds) > 0)
        cartridge.OnZatvor();
    if (cartridge.state == BulletEmmiter::zatvor && faceTo(BulletExtractPos) < 0) cartridge.Emmit();
    // An empty or missing magazine leaves the cartridge in emmited, so nothing is chambered when
    // the slide closes.
    if (cartridge.state == BulletEmmiter::emmited && faceTo(cartridge.magazinBounds->child(0)) < 0 &&
        magazine.state == ttMagazine::attached && magazine.ammo_size > 0) {
        cartridge.OnMagazin();
    }
}
