#include "core/mechanisms/fire_control/burst.h"

#include "engine/scene/scene.h"

COMPONENT(Burst);

int Burst::wanted() const {
    if (selector->fireMode() == FireMode::burst) return rounds;
    return countsSingleFire && selector->fireMode() == FireMode::single ? 1 : 0;
}

void Burst::afterOnAllAttach() {
    counted = 0;
    isBack = false;
    object->setLocalEuler(fromAngle);
}

// A stroke counts while the carrier is at the rear: it must be there before the automatic sear lets go.
void Burst::afterOnUpdate() {
    constexpr float kRatchetSpeed = 720;
    const bool wasBack = isBack;
    isBack = carrier->getOpenPercent() > countedTravel;
    if (wanted() == 0 || trigger->triggeredPercent < releasedPull) {
        counted = 0;
    } else if (isBack && !wasBack && counted < wanted()) {
        ++counted;
        soundCtrl->PlaySound(soundCount);
    }
    const float done = wanted() > 0 ? static_cast<float>(counted) / static_cast<float>(wanted()) : 0;
    SpringRotate(kRatchetSpeed * kFrameTime, glm::mix(fromAngle, toAngle, done));
}

// Else a trigger that is half let out would free the hammer and begin to count anew: automatic fire.
void Burst::check(const Complaint& report) {
    DetailFixed::check(report);
    const float frees =
        (trigger->toAngle.y - trigger->onDecockAngle.y) / (trigger->toAngle.y - trigger->fromAngle.y);
    if (frees <= releasedPull)
        report("the trigger frees the hammer before a burst is begun: releasedPull must be less");
}
