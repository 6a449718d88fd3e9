/*
 * Brings cartridges from the magazine into the chamber and out again. The magazine moves its
 * follower and stack in each pass, and lets go when the catch is pressed. Feeding has two stages:
 * in OnMagazin a separate cartridge takes the place of the top one in the stack, which is only
 * hidden, and in OnZatvor it goes over to the barrel and the magazine gives up one of its own.
 * Until then it can still be taken back.
 */
#include "weapons/pistols1/tt/magazine.h"

#include "engine/scene/scene.h"
#include "weapons/pistols1/tt/game.h"

#include "core/parts/root_detail.h"

COMPONENT(ttFollower);
COMPONENT(ttMagazine);
COMPONENT(ttMagazineLock);
COMPONENT(ttBulletEmmiter);

// ---- Magazine ----

void ttMagazine::onStart() {
    RowMagazine::onStart();
    followerObj->onStart();
}

void ttMagazine::onAllDetach() {
    RowMagazine::onAllDetach();
    followerObj->Reload(ammo_size);
}

void ttMagazine::onGameStart() {
    RowMagazine::onGameStart();
    followerObj->Reload(ammo_size);
}

void ttMagazine::onUpdate() {
    followerObj->moveStack(ammo_size);
    RowMagazine::onUpdate();
    // With the last cartridge gone the follower goes with the slide stop. Where the magazine is
    // not attached or the stop not seated, it goes to its place for none.
    if (ammo_size == 0 && state == attached && weapon().slideStopObj->isSeated()) {
        followerObj->moveBySlideStop();
    } else {
        followerObj->moveByBullets(ammo_size);
    }
}

void ttMagazine::Push() {
    // The catch calls this in pass after pass while it is being pressed in; once the magazine has
    // left attached, further calls do nothing.
    if (state == attached) way().take(attached_move);
}

BulletEmmiter& ttMagazine::chamber() {
    return *weapon().BulletEmmiterObj;
}

void ttMagazine::takeBackCartridge() {
    if (weapon().BulletEmmiterObj->state != BulletEmmiter::magazin) return;
    weapon().BulletEmmiterObj->Unload();
    // The count still includes the waiting cartridge: with 8 in the magazine bullets[7] was hidden
    // and ammo_size stayed 8, so the stack is reloaded with the same number.
    reloadBullets(ammo_size);
}

void ttMagazine::onMovedInGrip() {
    weapon().slideStopObj->setUpStoper();
}

void ttMagazine::onLatch() {
    weapon().magazineLockObj->PushOnce();
}

// ---- Follower ----

// The lips stop it.
void ttFollower::put(Vec3 place) {
    object->setPosition(place);
    keepInBounds();
}

void ttFollower::moveByBullets(int count) {
    put(moveTowards(object->position(), placeFor(count), kFrameTime));
}

void ttFollower::moveBySlideStop() {
    put(SlideStopPusherPoint->position());
}

void ttFollower::moveStack(int count) {
    const bool isUnderSlide = PushedBySlideZone->bounds().contains(pushedBySlidePoint->position());
    // A cartridge that waits on the lips holds the others down itself.
    const bool isPressed = isUnderSlide && weapon().BulletEmmiterObj->state != BulletEmmiter::magazin;
    const Object* place = !isPressed  ? followerPositionsPushedUp
                          : count > 0 ? followerPositionsPushedDownWithBullets
                                      : followerPositionsPushedDownWithoutBullets;
    followerPositions->setPosition(
        moveTowards(followerPositions->position(), place->position(), kFrameTime * 60));
}

// ---- Catch ----

void ttMagazineLock::onUpdate() {
    const Vec3 inwards = object->parent()->up() * kFrameTime;
    if (touchedDown && !standsAt(moveBoundsObj->child(0))) {
        springMove(inwards, fromAngle);
        // The magazine is let go as soon as the button is on its way in, not at the end of its
        // travel.
        weapon().magazineObj->Push();
    } else if (!touchedDown && !standsAt(moveBoundsObj)) {
        springMove(-inwards * 0.05f, fromAngle);
    }
}

// ---- The cartridge on its way ----

void ttBulletEmmiter::OnMagazin() {
    BulletEmmiter::OnMagazin();
    object->setParent(game->rootDetail->object);
    object->setPosition(magazinBounds->child(0)->position());
    object->setLocalEuler(fromAngle);
    weapon().magazineObj->hideUpperBullet();
}

void ttBulletEmmiter::OnZatvor() {
    BulletEmmiter::OnZatvor();
    object->setParent(weapon().barrelObj->object);
    // Set after the parent, since a local angle is measured from it.
    object->setLocalEuler(toAngle);
    weapon().magazineObj->removeOneBullet();
    weapon().extractorObj->Extract();
}

void ttBulletEmmiter::Emmit() {
    BulletEmmiter::Emmit();
    weapon().extractorObj->Extract();
}

void ttBulletEmmiter::Unload() {
    BulletEmmiter::Unload();
    object->setParent(game->rootDetail->object);
}

void ttBulletEmmiter::Fire() {
    BulletEmmiter::Fire();
    weapon().bulletFiredObj->Fire(200);
    object->setParent(game->rootDetail->object);
}

void ttBulletEmmiter::onUpdate() {
    if (state == emmited) return;
    const Vec3 face = ZatvorBulletPos->position();
    const bool isStripped = weapon().slideObj->getLocalMoveDirection().x > 0;
    // It waits on the lips until the slide is moving forward and its face has come up behind the
    // cartridge.
    if (state == magazin && (!isStripped || getLocalRelativePosition(object->position(), face).x >= 0))
        return;
    object->setPosition(face);
    keepInBounds();
    // In the chamber it tilts with the barrel; before that its nose is turned to a point kept on a
    // path of its own.
    if (state == zatvor) return object->setRotation(weapon().barrelObj->object->rotation());
    bulletDirectionPoint->object->setPosition(bulletDirectionPointStart->position());
    bulletDirectionPoint->keepInBounds();
    LookToPointRotate(bulletDirectionPoint->object->position());
}
