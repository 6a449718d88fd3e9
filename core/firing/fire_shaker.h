// The twitch that a recoiling weapon gives its model, about the up axis of that.
#pragma once

#include "engine/base/maths.h"
#include "engine/scene/component.h"

class FireShaker : public Component {
public:
    FIELD(Object*, muzzle, nullptr);
    static constexpr float shakePeriod = 0.05f;  // seconds; less is quicker

    void sceneStart() override;
    void frameUpdate() override;

    // The muzzle rises in the picture, whichever side of the weapon is up.
    void Kick(float degrees = 1);
    void Shake(float degrees, bool isClockwise);

private:
    Quat startRot = kNoRotation;
    Vec3 startPlace{0};
    Quat endRot = kNoRotation;
    bool onShake = false;  // on the way out
};

// Keeps a light of the firing effects turned by the side of the scene on which it stands.
class FireLight : public Component {
public:
    FIELD(Vec3, lAngle);
    FIELD(Vec3, rAngle);

    void frameUpdate() override;
};
