#include "core/firing/bullet_emmiter.h"

COMPONENT(BulletEmmiter);

void BulletEmmiter::onStart() {
    DetailController::onStart();
    auto& source = *object->get<AudioSource>();
    source.clip = BulletFlyOutSound;
    // What leaves the port rings as it does on the table.
    const BulletShell* shell = bulletPoolObj ? bulletPoolObj->BulletTemplate : nullptr;
    if (shell) source.pitch *= shell->object->get<AudioSource>()->pitch;
}

std::string BulletEmmiter::stateName(int itsState) const {
    return itsState == magazin ? "on the magazine" : itsState == zatvor ? "chambered" : "gone";
}

void BulletEmmiter::onAllDetach() {
    bulletPoolObj->HideAll();
    Unload();
    DetailController::onAllDetach();
}

void BulletEmmiter::onAllAttach() {
    bulletPoolObj->HideAll();
    Unload();
}

void BulletEmmiter::onUpdate() {
    const Vec3 face = ZatvorBulletPos->position();
    const bool isTaken = state == magazin && getLocalRelativePosition(object->position(), face).x >= 0;
    if (isTaken || state == zatvor) object->setPosition(face);
    keepInBounds();
}

void BulletEmmiter::show(const Model* cartridge) {
    auto* view = object->get<ModelView>();
    view->enabled = cartridge != nullptr;
    view->model = cartridge;
}

void BulletEmmiter::Fire() {
    show(Bullet->shellMesh);
    isFired = true;
}

void BulletEmmiter::takeBlow() {
    if (state == zatvor && !isFired) Fire();
}

void BulletEmmiter::Unload() {
    state = emmited;
    show(nullptr);
    isFired = false;
}

void BulletEmmiter::Emmit() {
    bulletPoolObj->EmmitForceDirectionObj->setPosition(object->position());
    bulletPoolObj->EmmitNext(isFired);
    leave();
}

void BulletEmmiter::FallOut() {
    if (!OpenBreechPort) return Emmit();
    BulletPool& pool = *bulletPoolObj;
    pool.EmmitNext(isFired, OpenBreechPort, pool.flyOutForce * openBreechForce,
                   pool.maxRandomForce * openBreechForce, pool.maxTorqueY * openBreechForce);
    leave();
}

void BulletEmmiter::leave() {
    const int before = state;
    Unload();
    object->get<AudioSource>()->play();
    reached(before);
}

void BulletEmmiter::OnMagazin() {
    state = magazin;
    moveBoundsObj = magazinBounds;
    object->setPosition(magazinBounds->position());
    show(Bullet->bulletMesh);
}

void BulletEmmiter::OnZatvor() {
    state = zatvor;
    moveBoundsObj = zatvorBounds;
    show(Bullet->bulletMesh);
}
