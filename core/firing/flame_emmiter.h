// The muzzle flash: flame, sound and a buzz of the device, as the device at the muzzle wants them.
#pragma once

#include "core/parts/detail_controller.h"
#include "engine/scene/particles.h"

class FlameEmmiter : public DetailController {
public:
    enum FlashType { Default, Muzzle, Silencer };

    FIELD(float, lifetime, 0.05f, kAbove0);
    FIELD(const Clip*, soundDefault);
    FIELD(const Clip*, soundMuzzle, nullptr);
    FIELD(const Clip*, soundSilent, nullptr);
    FIELD(ParticleSystem*, psDefault, nullptr);
    FIELD(ParticleSystem*, psMuzzle, nullptr);
    FIELD(ParticleSystem*, psSilencer, nullptr);
    FIELD(bool, isTimeDepended, true);  // sounds lower in slow motion

    FlashType flashType = Default;

    bool isMovedByGame() const override { return false; }
    void sceneStart() override;

    virtual void Fire();
    void Vibrate();
    void SetAudioVolume(float volume) { audioVolume = volume; }

private:
    void FireFlameBegin();
    void FireFlameEnd();

    float audioVolume = 1;
};
