// What rides in the bolt carrier: the bolt, its cam pin, the firing pin and the pin that retains it. They
// come out in the order firing pin, cam pin, bolt, and only when the carrier itself is out.
#pragma once

#include "core/parts/detail_detachable.h"
#include "core/parts/part_of.h"

class m4a1GameController;

class m4a1Striker : public PartOf<m4a1GameController, DetailDetachable> {
public:
    FIELD(Object*, AttachedBounds);     // from its rest to where it meets the cartridge
    FIELD(Object*, PreAttachedBounds);  // from its rest out of the carrier's rear
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);

protected:
    void describe(Legs& legs) override;
};

// Nobody handles it: the firing pin pushes it out when it is drawn, and takes it along when it comes home.
class m4a1StrikerPin : public PartOf<m4a1GameController, DetailDetachable> {
public:
    FIELD(Object*, AttachedBounds);

protected:
    void describe(Legs& legs) override;
};
