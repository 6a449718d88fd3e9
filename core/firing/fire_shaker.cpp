#include "core/firing/fire_shaker.h"

#include "engine/scene/scene.h"

COMPONENT(FireShaker);
COMPONENT(FireLight);

void FireShaker::sceneStart() {
    onShake = false;
    startRot = endRot = object->rotation();
    startPlace = object->position();
}

void FireShaker::Shake(float degrees, bool isClockwise) {
    endRot = startRot * aroundAxis(kUp, isClockwise ? -degrees : degrees);
    onShake = true;
}

void FireShaker::Kick(float degrees) {
    // Its sights are up the picture, whichever side of it is seen.
    const Vec3 barrel = muzzle ? muzzle->forward() : kRight;
    const bool risesClockwise = (aroundAxis(object->up(), -degrees) * barrel).z > barrel.z;
    Shake(degrees, risesClockwise);
}

void FireShaker::frameUpdate() {
    const Quat target = onShake ? endRot : startRot;
    if (same(object->rotation(), target)) {
        onShake = false;
        return;
    }
    const Quat next = slerpClamped(object->rotation(), target, kFrameTime / shakePeriod);
    // What carries the muzzle stays where it is, wherever on the table that lies.
    const Vec3 carrier = muzzle ? muzzle->parent()->position() - object->position() : Vec3(0);
    const Vec3 place = glm::inverse(object->rotation()) * carrier;
    object->setRotation(next);
    object->setPosition(startPlace + startRot * place - next * place);
}

void FireLight::frameUpdate() {
    object->setRotation(fromEuler(object->position().x < 0 ? lAngle : rAngle));
}
