#include "core/firing/fire_shaker.h"

#include "engine/scene/scene.h"

COMPONENT(FireShaker);
COMPONENT(FireLight);

void FireShaker::sceneStart() {
    onShake = false;
    startRot = endRot = object->rotation();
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
    object->setRotation(slerpClamped(object->rotation(), target, kFrameTime / shakePeriod));
}

void FireLight::frameUpdate() {
    object->setRotation(fromEuler(object->position().x < 0 ? lAngle : rAngle));
}
