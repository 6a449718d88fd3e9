#include "core/firing/fire_shaker.h"

#include "core/parts/root_detail.h"
#include "core/parts/workbench.h"
#include "engine/scene/scene.h"

COMPONENT(FireShaker);
COMPONENT(FireLight);

namespace {

constexpr float kSuddenness = 2;    // times as fast as it comes back it goes out: between shots it comes down
constexpr float kNearlyIs = 0.15f;  // of the way: what is left of it is taken in one

}  // namespace

void FireShaker::sceneStart() {
    onShake = false;
    startRot = endRot = object->rotation();
    startPlace = object->position();
    const auto* game = object->scene().findOne<Workbench>();
    frame = game ? game->rootDetail : nullptr;
}

void FireShaker::Shake(float degrees, bool isClockwise) {
    endRot = startRot * aroundAxis(kUp, isClockwise ? -degrees : degrees);
    onShake = true;
}

void FireShaker::Kick(float shots) {
    // Its sights are up the picture, whichever side of it is seen.
    const Vec3 barrel = muzzle ? muzzle->forward() : kRight;
    const bool risesClockwise = (aroundAxis(object->up(), -1) * barrel).z > barrel.z;
    Shake(shots * shakeRotForce, risesClockwise);
}

void FireShaker::frameUpdate() {
    const Quat target = onShake ? endRot : startRot;
    if (same(object->rotation(), target)) {
        onShake = false;
        return;
    }
    const float step = kFrameTime / shakePeriod * (onShake ? kSuddenness : 1);
    Quat next = slerpClamped(object->rotation(), target, step);
    // It doesn't hang up there until the next shot of a burst.
    if (angleBetween(next, target) < kNearlyIs * angleBetween(startRot, endRot)) next = target;
    if (frame) return frame->moveAlone([&] { turnTo(next); });
    turnTo(next);
}

// The frame's own place stays where it is: near that is the trigger, which a finger may want again.
void FireShaker::turnTo(Quat rotation) {
    const Vec3 place = glm::inverse(object->rotation()) * (pivot() - object->position());
    object->setRotation(rotation);
    object->setPosition(startPlace + startRot * place - rotation * place);
}

Vec3 FireShaker::pivot() const {
    return (frame ? frame->object : object)->position();
}

void FireLight::frameUpdate() {
    object->setRotation(fromEuler(object->position().x < 0 ? lAngle : rAngle));
}
