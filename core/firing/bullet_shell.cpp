#include "core/firing/bullet_shell.h"

#include "engine/scene/scene.h"

COMPONENT(BulletShell);

namespace {

constexpr float kFullDrag = 15;
constexpr float kDragRecovery = 3;  // for each second

}  // namespace

void BulletShell::Init(bool isFired) {
    prevSoundForce = 0;
    isBulletFired = isFired;
    fallSound = isFired ? audioFallDownShell : audioFallDownBullet;
    object->get<ModelView>()->model = isFired ? shellMesh : bulletMesh;
}

void BulletShell::onContactEnter(const Contact& contact) {
    const float speed = glm::length(contact.relativeVelocity);
    const bool isNew = std::abs(speed - prevSoundForce) > startSoundForce / 5;
    if (speed > startSoundForce && isNew && contact.other != object) {
        object->get<AudioSource>()->playOneShot(fallSound, clamp01(speed / (startSoundForce * 2)));
    }
    prevSoundForce = speed;
}

void BulletShell::physicsUpdate() {
    auto* body = object->get<RigidBody>();
    if (body && body->angularDrag < kFullDrag) {
        body->angularDrag = moveTowards(body->angularDrag, kFullDrag, kDragRecovery * kFrameTime);
    }
}
