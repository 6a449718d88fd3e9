/*
 * Keeps a ring of shells copied from a template and throws them out one after another. EmmitNext
 * wakes the next shell, gives it its looks and place, and then pushes and spins it; HideAll puts
 * all of them out of sight.
 */
#include "core/firing/bullet_pool.h"

#include "engine/scene/scene.h"

COMPONENT(BulletPool);

void BulletPool::sceneStart() {
    // EmmitNext may have filled the pool already, and a second run would double it.
    if (!pool.empty()) return;
    for (int i = 0; i < bulletCount; ++i)
        addShell();
    BulletTemplate->object->setActive(false);
}

void BulletPool::addShell() {
    Object* copy = object->scene().copy(*BulletTemplate->object, object);
    copy->setActive(false);
    pool.push_back(copy->get<BulletShell>());
}

void BulletPool::EmmitNext(bool isFired) {
    EmmitNext(isFired, EmmitForceDirectionObj, flyOutForce, maxRandomForce, maxTorqueY);
}

void BulletPool::EmmitNext(bool isFired, Object* EmmitDirection, float FlyOutForce, float MaxRandomForce,
                           float MaxTorqueY) {
    if (pool.empty()) sceneStart();  // a game may begin before the pool's own start
    BulletShell& shell = *pool[static_cast<size_t>(current_counter)];
    current_counter = (current_counter + 1) % bulletCount;
    shell.object->setActive(true);
    shell.Init(isFired);
    shell.object->setPosition(EmmitDirection->position());
    shell.object->setRotation(lying.value_or(lookAlong(-RootObject->right(), RootObject->up())));
    // Holds for one throw only; the next falls back on the weapon's axes unless it is set again.
    lying.reset();

    auto& body = *shell.object->get<RigidBody>();
    body.setKinematic(false);
    body.comeOutOf(RootObject);
    body.angularDrag = 0;
    // A reused shell may still be moving from its last throw.
    body.setVelocity(Vec3(0));
    body.setAngularVelocity(Vec3(0));
    Scene& scene = object->scene();
    // One number for all three axes: the chance part always lies along their diagonal.
    const Vec3 chance = Vec3(scene.randomBetween(-1, 1)) * MaxRandomForce;
    // Multiplied by the mass, the forces act as changes of speed, the same for light cases and
    // heavy cartridges.
    body.addImpulse((EmmitDirection->forward() * FlyOutForce + chance) * body.mass);
    const float spinY = scene.randomBetween(-MaxTorqueY / 2, MaxTorqueY / 2);
    const float spinZ = scene.randomBetween(-MaxTorqueY / 2, MaxTorqueY / 2);
    body.addTorque(Vec3(0, spinY, spinZ) * body.mass);
}

void BulletPool::HideAll() {
    current_counter = 0;
    for (BulletShell* shell : pool)
        shell->object->setActive(false);
}
