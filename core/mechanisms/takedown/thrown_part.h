// A part that a shot throws off the weapon when it finds it out of its seat: a muzzle device that is not
// screwed home, the plug or the piston of a gas system.
#pragma once

#include "core/parts/detail_detachable.h"

class ThrownPart : public DetailDetachable {
public:
    FIELD(float, blowOffSpeed, 0.0f);  // units for each second; 0 where a shot never throws it off

    bool isFlying() const { return isBlownOff; }
    void blowOff() { isBlownOff = blowOffSpeed > 0; }

protected:
    // For its table: what drives it on the leg that leads off the weapon; this goes before the other springs.
    Spring flight() const;
    // ... and on the way off it, so that it flies on.
    void flyOn();
    void onCheckState() override;

private:
    bool isBlownOff = false;
};
