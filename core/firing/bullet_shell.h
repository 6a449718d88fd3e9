// A loose case or cartridge: falls, rolls off the weapon, and rings when it hits something.
#pragma once

#include "core/parts/litter.h"
#include "engine/scene/audio_source.h"
#include "engine/scene/model_view.h"
#include "engine/scene/rigid_body.h"

class BulletShell : public Component, public Litter {
public:
    FIELD(const Model*, bulletMesh);  // the live cartridge
    FIELD(const Model*, shellMesh);   // the spent case
    FIELD(const Clip*, audioFallDownShell);
    FIELD(const Clip*, audioFallDownBullet);
    FIELD(float, startSoundForce, 3, kFrom0);  // the slowest hit that is heard

    bool isBulletFired = false;  // it is a spent case, not a live cartridge
    bool isLitter() const override { return isBulletFired; }

    // Become a spent case, or a live cartridge.
    void Init(bool isFired);

    void onContactEnter(const Contact& contact) override;
    void onContactStay(const Contact& contact) override;
    void physicsUpdate() override;

private:
    const Clip* fallSound = nullptr;
    float prevSoundForce = 0;
    float rungAt = -1;  // time of the scene
    int heldUp = 0;     // in so many contacts the weapon has kept it from rolling off
};
