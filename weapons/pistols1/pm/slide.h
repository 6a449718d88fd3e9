// The slide, and the trigger guard that has to be opened for it to come off, and closed again.
#pragma once

#include "weapons/pistols1/blowback/frame_parts.h"
#include "weapons/pistols1/blowback/slide.h"

class PM_zatvor : public BlowbackSlide {
public:
    FIELD(Vec3, wrongFireAngle);  // how a shot with the guard open leaves it

protected:
    void beforeCheck() override;
    void endRecoil() override;
};

class PM_skoba : public BlowbackGuard {
public:
    FIELD(Object*, SkobaPinPusher);  // of the guard: drives the pin
    FIELD(DetailController*, objSkobaPin);

    void onUpdate() override;

protected:
    void describe(Legs& legs) override;
};
