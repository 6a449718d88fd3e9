// The bullet that is seen leaving the barrel. It sets off the muzzle flash, and counts shots and their rate.
#pragma once

#include <limits>

#include "core/firing/flame_emmiter.h"
#include "core/parts/detail_controller.h"

// Its bounds are its way from the chamber to beyond the muzzle.
class BulletFired : public DetailController {
public:
    BulletFired() { needs({"moveBoundsObj"}); }

    FIELD(Object*, flamePosition);  // the muzzle
    FIELD(FlameEmmiter*, FlameEmmiterObj);

    static constexpr int unfired = 0;  // what it counts in a game in which no shot was fired

    bool onFire = false;                // on its way
    bool isBulletOutTheBarrel = false;  // past the muzzle in this shot
    int FireCount = 0;                  // shots since the game began
    float AverageRateOfFire = 0;        // of the running burst, in shots a minute

    int standing() const override { return FireCount; }
    std::string stateName(int shots) const override { return shots == unfired ? "unfired" : "fired"; }

    void onStart() override;
    void onAllDetach() override;
    void onAllAttach() override;
    void onUpdate() override;

    void Fire(float VeloMlt);

private:
    void CalculateRateOfFire();

    bool onFlame = false;  // this shot has had its flash
    float VeloMltp = 3000;
    float prevFireTime = std::numeric_limits<float>::lowest();
    float sumRateOfFire = 0;
    int burstCount = 0;
};
