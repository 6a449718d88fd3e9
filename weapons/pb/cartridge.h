// The cartridge: what lies round the barrel dampens its shot.
#pragma once

#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/parts/part_of.h"

class PBGameCtrl;

class pbBulletEmmiter : public PartOf<PBGameCtrl, FeedingEmmiter> {
public:
    FIELD(float, filteredVolume, 0.3f, kShare);  // of a shot through the mesh alone

    void Fire() override;
    // How much of a shot's own volume is heard: the mesh dampens it as far as it is in.
    float getLoudPercent() const;
};
