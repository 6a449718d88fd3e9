// The claw that snaps over a cartridge's rim.
#pragma once

#include "core/parts/detail_fixed.h"

class Extractor : public DetailFixed {
public:
    // It snaps open, and closes again by itself.
    void Extract() { object->setLocalEuler(toAngle); }

protected:
    void describe(Legs& legs) override;
};
