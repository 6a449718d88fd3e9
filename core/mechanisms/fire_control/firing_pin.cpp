#include "core/mechanisms/fire_control/firing_pin.h"

#include "core/game/game_controller.h"
#include "engine/scene/scene.h"

void FiringPin::Fire() {
    onFire = true;
    soundCtrl->PlaySound(soundFire);
}

void FiringPin::onUpdate() {
    const Object* primer = moveBoundsObj->child(0);
    const Vec3 forward =
        normalised(primer->position() - moveBoundsObj->position()) * kFrameTime * game->TimeScale;
    if (!onFire) {
        if (!standsAt(moveBoundsObj)) springMove(-forward * returnSpeed, toAngle);
        return;
    }
    springMove(forward * strikeSpeed, toAngle);
    if (!standsAt(primer)) return;
    onFire = false;
    if (BulletEmmiterObj->state != BulletEmmiter::zatvor || BulletEmmiterObj->isFired) return;
    onShot();
    BulletEmmiterObj->Fire();
}
