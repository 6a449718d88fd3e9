/*
 * Moves cartridges from the magazine to the slide and keeps the follower in step with their
 * number. The magazine drives the follower, which the game does not move itself: it updates it and
 * then places it by count or against the slide stop. When a cartridge is taken, the emitter has
 * the magazine check whether the slide holds the stack down, and then the count drops by one. From
 * there the cartridge follows the breech face.
 */
#include "weapons/pistols1/blowback/feed.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/blowback/game.h"

COMPONENT(BlowbackFollower);
COMPONENT(BlowbackMagazine);
COMPONENT(BlowbackCatch);
COMPONENT(BlowbackEmmiter);

// ---- Magazine ----

void BlowbackMagazine::onStart() {
    RowMagazine::onStart();
    objPodavatel->onStart();
}

void BlowbackMagazine::onUpdate() {
    objPodavatel->onUpdate();
    RowMagazine::onUpdate();
    // Only an empty magazine seated in the grip presses on the slide stop; out of the grip the
    // follower stays at its place for zero cartridges.
    if (ammo_size > 0 || state != attached) {
        objPodavatel->moveByBullets(ammo_size);
    } else {
        objPodavatel->moveByZaderjka();
    }
}

BulletEmmiter& BlowbackMagazine::chamber() {
    return *weapon().BulletEmmiterObj;
}

void BlowbackMagazine::takeBackCartridge() {
    BulletEmmiter& cartridge = *weapon().BulletEmmiterObj;
    // OnMagazin() has already taken this cartridge off the count, so it is added back: 8 became 7
    // and is 8 again. In other states it no longer belongs to the magazine.
    if (cartridge.state != BulletEmmiter::magazin) return;
    cartridge.Unload();
    addOneBullet();
}

void BlowbackMagazine::onMovedInGrip() {
    weapon().objZaderjka->setUpZaderjka();
    checkPodavatelPushed();
}

void BlowbackMagazine::onLatch() {
    weapon().objZashelka->PushOnce();
}

void BlowbackMagazine::checkPodavatelPushed() {
    const BulletEmmiter& cartridge = *weapon().BulletEmmiterObj;
    const Vec3 lips = cartridge.magazinBounds->child(0)->position();
    const bool isCovered = getLocalRelativePosition(lips, ZatvorBulletPusherPoint->position()).x <= 0;
    // The stack is held down only with slide and magazine both attached, and then either by a
    // cartridge still waiting at the lips or by the slide standing over them.
    objPodavatel->pushedDownByZatvor = weapon().objZatvor->state == BlowbackSlide::attached &&
                                       state == attached &&
                                       (cartridge.state == BulletEmmiter::magazin || isCovered);
}

// ---- Follower ----

void BlowbackFollower::onStart() {
    DetailController::onStart();
    const Vec3 start = moveBoundsObj->position();
    const Vec3 end = moveBoundsObj->child(0)->position();
    const size_t last = bulletPositions.size() - 1;
    // The first and last places stay as they are and those between are spaced evenly. With 9
    // places last is 8, and place 4 comes at 0.5. The list must not be empty, or last would wrap
    // round.
    for (size_t i = 1; i < last; ++i) {
        const float fraction = static_cast<float>(i) / static_cast<float>(last);
        bulletPositions[i]->setPosition(glm::mix(start, end, fraction));
    }
}

void BlowbackFollower::moveByBullets(int count) {
    // The count is used as the index, so the list needs one place more than the magazine holds
    // cartridges.
    object->setPosition(bulletPositions[static_cast<size_t>(count)]->position());
}

void BlowbackFollower::moveByZaderjka() {
    // This moves the far end that onStart() measures from, so the spacing has to be done earlier.
    // It needs at least two places.
    moveBoundsObj->child(0)->setPosition(bulletPositions[bulletPositions.size() - 2]->position());
    object->setPosition(ZaderjkaPusherPoint->position());
    keepInBounds();
}

void BlowbackFollower::onUpdate() {
    // The stack goes down at once but rises at riseSpeed.
    if (pushedDownByZatvor) {
        podavatelPositions->setPosition(podavatelPositionsPushedDown->position());
        return;
    }
    podavatelPositions->setPosition(moveTowards(podavatelPositions->position(),
                                                podavatelPositionsPushedUp->position(),
                                                kFrameTime * riseSpeed * game->TimeScale));
}

// ---- Catch ----

void BlowbackCatch::PushOnce() {
    // The kick is immediate; onUpdate() then springs it back to fromAngle.
    object->setLocalEuler(toAngle);
    soundCtrl->PlaySound(soundClick);
}

void BlowbackCatch::onAllDetach() {
    DetailController::onAllDetach();
    object->setLocalEuler(fromAngle);
}

void BlowbackCatch::onAllAttach() {
    object->setLocalEuler(fromAngle);
}

void BlowbackCatch::onUpdate() {
    SpringRotate(kFrameTime * 90, fromAngle);
}

// ---- The cartridge on its way ----

void BlowbackEmmiter::OnMagazin() {
    BulletEmmiter::OnMagazin();
    // This is the same point that checkPodavatelPushed() takes for the lips.
    object->setPosition(magazinBounds->child(0)->position());
    weapon().objMagazin->checkPodavatelPushed();
    weapon().objMagazin->removeOneBullet();
}

void BlowbackEmmiter::OnZatvor() {
    BulletEmmiter::OnZatvor();
    object->setLocalEuler(toAngle);
    weapon().objVybrasyvatel->Extract();
}

void BlowbackEmmiter::Emmit() {
    BulletEmmiter::Emmit();
    weapon().objVybrasyvatel->Extract();
}

void BlowbackEmmiter::Fire() {
    BulletEmmiter::Fire();
    weapon().objBullet->Fire(3000);
}

void BlowbackEmmiter::onUpdate() {
    if (state == emmited) return;
    const Vec3 face = ZatvorBulletPos->position();
    // A waiting cartridge stays put until the breech face has come up to it; in the later states
    // it goes with the face at once.
    if (state == magazin && getLocalRelativePosition(object->position(), face).x >= 0) return;
    object->setPosition(face);
    keepInBounds();
    // While it is still leaving the magazine it also tilts towards the slide's bounds.
    if (state == magazin) LookToPointRotate(zatvorBounds->position());
}
