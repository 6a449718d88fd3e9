// The twitch that a recoiling weapon gives its model, about the up axis of that. What lies beside it lies
// still.
#pragma once

#include "engine/base/maths.h"
#include "engine/scene/component.h"

class RootDetail;

class FireShaker : public Component {
public:
    FIELD(Object*, muzzle, nullptr);
    static constexpr float shakeRotForce = 1;    // degrees that a shot turns it
    static constexpr float shakePeriod = 0.05f;  // seconds, of the way back; less is quicker

    void sceneStart() override;
    void frameUpdate() override;

    // The muzzle rises in the picture, whichever side of the weapon is up, as it does from so many shots at
    // once.
    void Kick(float shots = 1);
    void Shake(float degrees, bool isClockwise);

private:
    void turnTo(Quat rotation);
    Vec3 pivot() const;

    RootDetail* frame = nullptr;  // null where there is no game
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
