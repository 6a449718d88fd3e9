#include "core/mechanisms/feeding/loading_port.h"

#include <algorithm>

#include "core/game/game_controller.h"
#include "core/parts/root_detail.h"
#include "engine/scene/scene.h"

COMPONENT(LoadingPort);
COMPONENT(LooseCartridge);

// ---- Port ----

void LoadingPort::describe(Legs& legs) {
    constexpr float kSpeed = 0.3f;
    constexpr float kFallSpeed = 2;
    constexpr int kAcross = 1;
    const Condition isOnWayOut([this] { return getInCurrentBoundsPercentPosition(AttachedBounds) < 0.99f; });
    legs.leg(idle).named("idle").standing(AttachedBounds).pose(fromAngle);
    legs.leg(passing)
        .named("passing")
        .along(AttachedBounds)
        .tilting(kAcross, fromAngle, toAngle)
        .whileHeld(Spring::toEnd(kSpeed).when(isOnWayOut))
        .spring(Spring::toStart(kSpeed));
    legs.go(idle, passing)
        .held()
        .when([this] { return allowTouch(); })
        .placed(0)
        .sound(soundBulletFromMag)
        .then([this] { takeFromMagazine(); });
    legs.go(passing, idle).notHeld().atStart().sound(soundBulletToMag).then([this] {
        MagazineBulletsObj->AddOne();
    });
    legs.go(passing, idle).held().atEnd().when(!isOnWayOut).then([this] { putIntoHand(); });
    if (!RemoveBounds) return;

    legs.leg(falling)
        .named("falling")
        .along(RemoveBounds)
        .pose(fromAngle)
        .whileHeld(Spring::toEnd(kFallSpeed))
        .spring(Spring::toEnd(kFallSpeed));
    legs.go(idle, falling)
        .anyPush()
        .when([this] { return emptiesWhen() && MagazineBulletsObj->ammo_size > 0; })
        .placed(0)
        .then([this] { MagazineBulletsObj->RemoveOne(); });
    legs.go(falling, idle).atEnd().then([this] { dropOne(); });
}

void LoadingPort::afterOnStart() {
    bulletPoolObj->sceneStart();
    for (const BulletShell* shell : bulletPoolObj->shells())
        game->details.push_back(shell->object->get<LooseCartridge>());
    for (StripperClip* clip : clips)
        clip->goesIn = [this] { return isFree(); };
}

void LoadingPort::afterOnUpdate() {
    DetailFixed::afterOnUpdate();
    auto* view = object->get<ModelView>();
    view->enabled = state != idle;
    view->model = cartridge->Bullet->bulletMesh;
    if (state == passing) cartridge->pressFromAbove(1 - getInCurrentBoundsPercentPosition());
}

bool LoadingPort::isClipInTheWay() const {
    return std::ranges::any_of(clips,
                               [](const StripperClip* clip) { return clip->isIn() && !clip->isEmpty(); });
}

bool LoadingPort::isFree() const {
    const bool isInUse = isAlwaysInUse || game->gameMode == GameController::firing;
    return isInUse && state == idle && opensWhen() && cartridge->state != BulletEmmiter::zatvor;
}

int LoadingPort::room() const {
    return opensWhen() ? cartridge->room() : 0;  // else nothing gets past the bolt
}

bool LoadingPort::allowTouch() const {
    if (!opensWhen() || isClipInTheWay()) return false;
    return MagazineBulletsObj->ammo_size > 0 || cartridge->state == BulletEmmiter::magazin ||
           state == passing;
}

void LoadingPort::AddOne() {
    cartridge->returnToMagazine();
    changeLeg(*way().at(passing));
    setInCurrentBoundsPercentPosition(1);
    soundCtrl->PlaySound(soundBulletIn);
}

void LoadingPort::takeFromMagazine() {
    cartridge->returnToMagazine();
    MagazineBulletsObj->RemoveOne();
}

BulletShell& LoadingPort::takeLoose(const Object* place) {
    BulletShell& shell = bulletPoolObj->take();
    shell.object->setPosition(place->position());
    shell.object->setRotation(object->rotation());
    soundCtrl->PlaySound(soundBulletOut);
    return shell;
}

void LoadingPort::putIntoHand() {
    auto* taken = takeLoose(AttachedBounds->child(0)).object->get<LooseCartridge>();
    ToggleTouchToOther(taken);
    taken->comeOut();
}

void LoadingPort::dropOne() {
    const Object* end = RemoveBounds->child(0);
    auto& body = *takeLoose(end).object->get<RigidBody>();
    body.setVelocity(Vec3(0));
    body.setAngularVelocity(Vec3(0));
    body.addImpulse(normalised(end->position() - RemoveBounds->position()));
}

void LoadingPort::refill() {
    for (StripperClip* clip : clips)
        clip->refill();
    if (game->gameMode == GameController::firing) bulletPoolObj->RespawnFixedBullets(false);
}

void LoadingPort::onGameStart() {
    DetailFixed::onGameStart();
    const bool isFiring = game->gameMode == GameController::firing;
    MagazineBulletsObj->Reload(isFiring ? loadedToFire : game->startsLoaded() ? loadedToStrip : 0);
    if (isFiring) bulletPoolObj->RespawnFixedBullets(true);
}

// ---- Loose cartridge ----

void LooseCartridge::describe(Legs& legs) {
    legs.leg(loose).loose(DetachedBounds).pose(toAngle);
    legs.leg(loaded).named("loaded").along([this] { return port->AttachedBounds; });
    legs.go(loose, loaded)
        .held()
        .overZone()
        .onceAway()
        .when([this] {
            return port->isFree() && port->room() > 0 && !object->get<BulletShell>()->isBulletFired;
        })
        .letGo()
        .then([this] {
            vanish();
            port->AddOne();
        });
}

void LooseCartridge::onStart() {
    DetachedParentObj = object->parent();
    parentObj = game->rootDetail->object;
    DetailDetachable::onStart();
    unsetTouchingLayer(false);
}

void LooseCartridge::vanish() {
    DetailDetachable::onAllDetach();
    object->setActive(false);
}
