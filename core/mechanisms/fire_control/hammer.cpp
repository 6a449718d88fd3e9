#include "core/mechanisms/fire_control/hammer.h"

#include "core/game/game_controller.h"
#include "engine/scene/scene.h"

COMPONENT(StruckPin);

namespace {

constexpr float kTouching = 0.5f;  // degrees
constexpr float kHook = 4;         // degrees that a sear's hook takes

}  // namespace

void NotchedHammer::afterOnUpdate() {
    const float pushed =
        slide->isWorking() ? std::max(fromAngle.y, curveOnSlide.at(slide->getOpenPercent())) : fromAngle.y;
    const float held = CockedState > 0 ? notches[static_cast<size_t>(CockedState - 1)].angle->y : pushed;
    const float led = ledBack();
    const Vec3 target(fromAngle.x, std::max({pushed, held, led}), fromAngle.z);
    if (touchedDown) {
        Rotate(limitAngle(), target);
    } else if (target.y > object->localEuler().y) {
        object->setLocalEuler(target);
    } else {
        SpringRotate(fallSpeedNow() * kFrameTime * game->TimeScale, target);
    }
    const bool restsOnSlide = object->localEuler().y - pushed < kTouching;
    // Let down gently, by a finger or by its sear, it strikes nothing.
    const bool isDown = restsOnSlide || object->localEuler().y < weakAngle.y;
    if (CockedState > 0 || led >= pushed || (isDown && touchedDown)) isCocked = !isDown;
    findNotch();
    if (CockedState == 0 && restsOnSlide && isCocked) strike();
}

// Of the notches that it has passed, the one furthest back whose sear holds.
void NotchedHammer::findNotch() {
    int found = 0;
    float furthest = 0;
    for (size_t i = 0; i < notches.size(); ++i) {
        const float angle = notches[i].angle->y;
        const bool isPassed = object->localEuler().y > angle - kTouching;
        if (!isPassed || angle < furthest || !notches[i].isHeld()) continue;
        found = static_cast<int>(i) + 1;
        furthest = angle;
    }
    if (found == CockedState) return;
    CockedState = found;
    if (found > 0) soundCtrl->PlaySound(notches[static_cast<size_t>(found - 1)].sound);
}

void NotchedHammer::strike() {
    isCocked = false;
    if (!canFire()) return soundCtrl->PlaySound(missSound());
    if (cartridge->state == BulletEmmiter::zatvor && !cartridge->isFired) cartridge->Fire();
    soundCtrl->PlaySound(soundFire);
}

float NotchedHammer::getRoomFor(int notch) const {
    if (CockedState == notch) return 1;
    const float toNotch = notches[static_cast<size_t>(notch - 1)].angle->y - object->localEuler().y;
    return toNotch > 0 && toNotch < kHook ? toNotch / kHook : 1;
}

bool NotchedHammer::isOnFiringPin() const {
    constexpr float kClose = 3;  // degrees
    return slide->isWorking() && slide->isOnFirePosition() && object->localEuler().y < fromAngle.y + kClose;
}

void NotchedHammer::beginOnNotch(int notch) {
    CockedState = notch;
    isCocked = notch > 0;
    object->setLocalEuler(notch > 0 ? *notches[static_cast<size_t>(notch - 1)].angle : fromAngle);
}
