/*
 * Takes the magazine between loose, in the grip and latched, and keeps the row of visible
 * cartridges equal to ammo_size. Changes of the count go through reloadBullets; changes of leg go
 * through changeLeg, which tells the derived class by its hooks.
 */
#include "weapons/pistols1/blowback/row_magazine.h"

#include <algorithm>

#include "core/game/game_controller.h"
#include "engine/scene/scene.h"

void RowMagazine::describe(Legs& legs) {
    legs.leg(attached).named("attached").along(attachedBounds).pose(toAngle);
    legs.leg(attached_move).named("attached_move").along(predetachedBounds).pose(toAngle);
    legs.leg(detached).loose(detachedBounds).pose(fromAngle);

    const auto click = [this] { onLatch(); };
    legs.go(detached, attached_move).overZone().sound(soundClipIn1);
    // It leaves the seat below 0.99 and is put at 0.95 of the next leg, short of the end where it
    // would latch again at once.
    legs.go(attached, attached_move).below(0.99f).placed(0.95f).sound(soundClipOut1).then(click);
    legs.go(attached_move, detached).atStart().sound(soundClipOut2);
    legs.go(attached_move, attached).atEnd().placed(1).sound(soundClipIn2).letGo().then(click);
}

void RowMagazine::changeLeg(const Leg& next) {
    // First, because the tests below read the new state.
    StatefulPart::changeLeg(next);
    // In the grip only its floor plate can be grasped.
    object->get<Collider>()->enabled = state != attached;
    // This runs on the way in as well as on the way out, so the hook has to cope with no cartridge
    // waiting.
    if (state == attached_move) takeBackCartridge();
    if (state != detached) onMovedInGrip();
}

void RowMagazine::onAllDetach() {
    beginOn(detached);
    object->get<Collider>()->enabled = true;
    reloadBullets(MAX_AMMO);
    object->setLocalEuler(fromAngle);
    object->setPosition(respawnPoint->position());
}

void RowMagazine::onAllAttach() {
    beginOn(attached, 1);
    object->get<Collider>()->enabled = false;
    onMovedInGrip();
}

void RowMagazine::onGameStart() {
    const bool isFiring = game->isFiringGame();
    if (game->startsLoaded()) chamber().OnZatvor();
    reloadBullets(isFiring ? MAX_AMMO : 1);
    if (state != detached) onMovedInGrip();  // it was empty until now
    isReloadOnDetach = isFiring;
    reloadObject->setActive(isFiring);
}

void RowMagazine::reloadBullets(int count) {
    // Removing from an empty magazine leaves 0, and adding to a full one leaves MAX_AMMO. With 3
    // left, objects 0 to 2 are shown.
    ammo_size = std::clamp(count, 0, MAX_AMMO);
    for (size_t i = 0; i < bullets.size(); ++i)
        bullets[i]->setActive(static_cast<int>(i) < ammo_size);
}

void RowMagazine::OnCollision(const Contact& contact) {
    // A full magazine is ignored, or touching the box would send it to the respawn point for
    // nothing.
    if (!isReloadOnDetach || ammo_size >= MAX_AMMO || contact.other != reloadObject) return;
    onAllDetach();
    soundCtrl->PlaySound(soundReload);
}
