/*
 * Keeps the cartridge count, the height of the stack and the live cartridge in step as the
 * magazine goes in and out. A cartridge presented in the magazine is taken off the count, and put
 * back if the magazine is unlatched before it is chambered. The magazine starts and updates its
 * follower itself, and has the slide stop set again when it moves in the grip.
 */
#include "weapons/pistols1/pm/magazine.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "weapons/pistols1/pm/game.h"

COMPONENT(PM_podavatel);
COMPONENT(PM_magazin);
COMPONENT(PM_zashelka);
COMPONENT(PM_BulletEmmiter);

void PM_magazin::describe(Legs& legs) {
    legs.leg(attached).named("attached").along(attachedBounds).pose(toAngle);
    legs.leg(attached_move).named("attached_move").along(predetachedBounds).pose(toAngle);
    legs.leg(detached).named("detached").loose(detachedBounds).pose(fromAngle);

    const auto click = [this] { weapon().objZashelka->PushOnce(); };
    const auto checkStack = [this] { checkPodavatelPushed(); };
    legs.go(detached, attached_move).overZone().sound(soundClipIn1);
    // Latching puts the magazine at 1, so it must be drawn below 0.99 to come free. It then starts
    // at 0.95 of the next leg, short of the end that would latch it again.
    legs.go(attached, attached_move)
        .below(0.99f)
        .placed(0.95f)
        .sound(soundClipOut1)
        .then(click)
        .then(checkStack);
    legs.go(attached_move, detached).atStart().sound(soundClipOut2).detachingStep(1);
    legs.go(attached_move, attached)
        .atEnd()
        .placed(1)
        .sound(soundClipIn2)
        .letGo()
        .attachingStep(4)
        .then(click)
        .then(checkStack);
}

void PM_magazin::changeLeg(const Leg& next) {
    StatefulPart::changeLeg(next);
    // In the grip only its floor plate can be grasped.
    object->get<Collider>()->enabled = state != attached;
    PM_BulletEmmiter& cartridge = *weapon().BulletEmmiterObj;
    // OnMagazin has already taken the waiting cartridge off the count: a full 8 became 7, and goes
    // back to 8 here.
    if (state == attached_move && cartridge.state == BulletEmmiter::magazin) {
        cartridge.Unload();
        addOneBullet();
    }
    if (state != detached) weapon().objZaderjka->setUpZaderjka();
}

void PM_magazin::onStart() {
    StatefulPart::onStart();
    objPodavatel->onStart();
}

void PM_magazin::onAllDetach() {
    beginOn(detached);
    object->get<Collider>()->enabled = true;
    reloadBullets(MAX_AMMO);
    object->setLocalEuler(fromAngle);
    object->setPosition(respawnPoint->position());
}

void PM_magazin::onAllAttach() {
    // Has to come first, as the slide stop and the stack check below both read the state.
    beginOn(attached, 1);
    object->get<Collider>()->enabled = false;
    weapon().objZaderjka->setUpZaderjka();
    checkPodavatelPushed();
}

void PM_magazin::onUpdate() {
    objPodavatel->onUpdate();
    StatefulPart::onUpdate();
    placeFollower();
}

void PM_magazin::placeFollower() {
    if (ammo_size > 0 || state != attached) {
        objPodavatel->moveByBullets(ammo_size);
    } else {
        objPodavatel->moveByZaderjka();
    }
}

// Clamped to 0..MAX_AMMO, so adding to a full magazine or taking from an empty one changes
// nothing. With a count of 3 the models at 0, 1 and 2 are shown.
void PM_magazin::reloadBullets(int count) {
    ammo_size = std::clamp(count, 0, MAX_AMMO);
    for (size_t i = 0; i < bullets.size(); ++i)
        bullets[i]->setActive(static_cast<int>(i) < ammo_size);
}

void PM_magazin::checkPodavatelPushed() {
    const PM_BulletEmmiter& cartridge = *weapon().BulletEmmiterObj;
    const Vec3 lips = cartridge.magazinBounds->child(0)->position();
    const bool isCovered = getLocalRelativePosition(lips, ZatvorBulletPusherPoint->position()).x <= 0;
    // Slide and magazine must both be home, and either the cartridge still waits in the magazine
    // or the slide's pusher covers the lips.
    objPodavatel->pushedDownByZatvor = weapon().objZatvor->state == PM_zatvor::attached &&
                                       state == attached &&
                                       (cartridge.state == BulletEmmiter::magazin || isCovered);
}

void PM_magazin::OnCollision(const Contact& contact) {
    if (!isReloadOnDetach || ammo_size >= MAX_AMMO || contact.other != reloadObject) return;
    // This both refills the magazine and returns it to the respawn point.
    onAllDetach();
    soundCtrl->PlaySound(soundReload);
}

void PM_podavatel::onStart() {
    DetailController::onStart();
    const Vec3 start = moveBoundsObj->position();
    const Vec3 end = moveBoundsObj->child(0)->position();
    const size_t last = bulletPositions.size() - 1;
    // The first and last places stay as set and those between are spread evenly. With nine places,
    // place 2 lies at 2/8, a quarter of the way.
    for (size_t i = 1; i < last; ++i) {
        const float fraction = static_cast<float>(i) / static_cast<float>(last);
        bulletPositions[i]->setPosition(glm::mix(start, end, fraction));
    }
}

void PM_podavatel::moveByBullets(int count) {
    // The count is the index, so a capacity of 8 needs nine places.
    object->setPosition(bulletPositions[static_cast<size_t>(count)]->position());
}

void PM_podavatel::moveByZaderjka() {
    // The end of the bounds is set to the last place but one, which limits how far the slide stop
    // can take the follower.
    moveBoundsObj->child(0)->setPosition(bulletPositions[bulletPositions.size() - 2]->position());
    object->setPosition(ZaderjkaPusherPoint->position());
    keepInBounds();
}

void PM_podavatel::onUpdate() {
    if (pushedDownByZatvor) {
        // Goes down at once; the rise below takes time and follows the game's time scale.
        podavatelPositions->setPosition(podavatelPositionsPushedDown->position());
        return;
    }
    podavatelPositions->setPosition(moveTowards(podavatelPositions->position(),
                                                podavatelPositionsPushedUp->position(),
                                                kFrameTime * 15 * game->TimeScale));
}

void PM_zashelka::PushOnce() {
    // Jumps to the kicked angle, from which onUpdate turns it back step by step.
    object->setLocalEuler(toAngle);
    soundCtrl->PlaySound(soundClick);
}

void PM_zashelka::onAllDetach() {
    DetailController::onAllDetach();
    object->setLocalEuler(fromAngle);
}

void PM_zashelka::onAllAttach() {
    object->setLocalEuler(fromAngle);
}

void PM_zashelka::onUpdate() {
    SpringRotate(kFrameTime * 90, fromAngle);
}

void PM_BulletEmmiter::OnMagazin() {
    BulletEmmiter::OnMagazin();
    object->setPosition(magazinBounds->child(0)->position());
    weapon().objMagazin->checkPodavatelPushed();
    weapon().objMagazin->removeOneBullet();
}

void PM_BulletEmmiter::OnZatvor() {
    BulletEmmiter::OnZatvor();
    object->setLocalEuler(toAngle);
    weapon().objVybrasyvatel->isExtraction = true;
}

void PM_BulletEmmiter::Emmit() {
    BulletEmmiter::Emmit();
    weapon().objVybrasyvatel->isExtraction = true;
    game->moveDetachingProgress(2);
}

void PM_BulletEmmiter::Fire() {
    BulletEmmiter::Fire();
    weapon().objBullet->Fire(3000);
}

void PM_BulletEmmiter::onUpdate() {
    if (state == emmited) return;
    const Vec3 face = ZatvorBulletPos->position();
    // A cartridge in the magazine waits until the slide's face has come past it; after that it
    // rides on the face within its bounds, as it does in the other states but emmited.
    if (state == magazin && getLocalRelativePosition(object->position(), face).x >= 0) return;
    object->setPosition(face);
    keepInBounds();
    if (state == magazin) LookToPointRotate(zatvorBounds->position());
}
