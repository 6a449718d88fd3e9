/*
 * Carries a magazine from loose through unlatched to latched, and fills it for the mode of the
 * game. The catch and the magazine act on each other: pressing the catch unlatches, and passing
 * the latch kicks the catch. `loadForGame` must run before a collision with the box can refill
 * anything.
 */
#include "core/mechanisms/magazine.h"

#include "core/game/game_controller.h"

COMPONENT(MagazineCatch);
COMPONENT(BoxMagazine);

void MagazineCatch::describe(Legs& legs) {
    legs.leg(0)
        .along(moveBoundsObj)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(1))
        .spring(Spring::toStart(0.1f));
}

void BoxMagazine::describe(Legs& legs) {
    legs.leg(latched).named("attached").along(AttachedBounds).pose(fromAngle);
    legs.leg(unlatched).named("unlatched").along(AttachedBounds).pose(fromAngle);
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);

    const auto click = [this] {
        if (magLockObj) magLockObj->PushOnce();
    };
    // It enters at 0.25, above the 0.2 that latches it again.
    legs.go(latched, unlatched).beyond(0.02f).placed(0.25f).sound(soundClipOut1).then(click);
    legs.go(unlatched, latched).below(0.2f).placed(0).letGo().sound(soundClipIn2).then(click);
    legs.go(unlatched, loose).atEnd().sound(soundClipOut2).detachingStep(1);
    legs.go(loose, unlatched).overZone().placed(0.9f).sound(soundClipIn1);
}

void BoxMagazine::afterOnUpdate() {
    DetailDetachable::afterOnUpdate();
    if (isLatched() && magLockObj && magLockObj->touchedDown) changeLeg(*way().at(unlatched));
}

void BoxMagazine::OnCollision(const Contact& contact) {
    // `ReloadAll` stands last because it does the filling: it must not run for another object or
    // outside firing.
    if (!isReloadOnDetach || contact.other != reloadObject || !MagazineBulletsObj->ReloadAll()) return;
    onAllDetach();
    soundCtrl->PlaySound(soundReload);
}

void BoxMagazine::loadForGame(BulletEmmiter& chamber) {
    const GameController::GameMode mode = game->gameMode;
    const bool startsStripped = mode == GameController::attaching || mode == GameController::tutorial_attach;
    isReloadOnDetach = mode == GameController::firing;
    reloadObject->setActive(isReloadOnDetach);
    if (!isReloadOnDetach && !startsStripped) chamber.OnZatvor();
    MagazineBulletsObj->Reload(isReloadOnDetach ? MagazineBulletsObj->capacity() : 1);
}
