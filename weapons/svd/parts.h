// What no other rifle has like the SVD: the rod of its gas system, and the guide of its recoil spring.
#pragma once

#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/followers/followers.h"

// Pressed back and down it lies out of the piston's way; it stays there until it is lifted again. When the
// piston is off it comes out itself, from either place.
class svdRod : public GasRod {
public:
    static constexpr int lowered = comingOut + 1;

    FIELD(Object*, LoweredBounds);  // from the rear end of its travel down
    PART(Slide*, slide, "boltCarrier");
    FIELD(Object*, slidePusher);  // where the closed carrier stands, riding on the rod

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    bool staysLow() const;

    bool hasLainLow = false;  // since it was lowered
};

// It hangs in the cover, and points into the bolt carrier as long as that is on the rifle.
class svdGuide : public PointsAt {
public:
    FIELD(DetailDetachable*, cover);

    void created() override;

protected:
    void follow() override;

private:
    Quat drawn = kNoRotation;  // along the cover
};
