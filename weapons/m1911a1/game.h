// The game of the M1911A1: its steps, and what keeps slide, barrel and recoil spring together.
#pragma once

#include "weapons/common/moving_barrel_pistol.h"
#include "weapons/m1911a1/muzzle.h"

class m1911GameCtrl : public HammerPistol {
public:
    FIELD(FireSelector*, safetyObj);
    PART(m1911BarrelBushing*, barrelBushingObj, "bushing");
    PART(m1911RecoilPlug*, recoilPlugObj, "plug");
    PART(RailPart*, recoilSpringObj, "spring");

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTakeDown();

    bool closesSlide = false;  // the hand that has just put in the slide stop
};
