// A place where a finger takes hold of another part: the catch of a receiver, the end of a pin.
#pragma once

#include "core/parts/detail_controller.h"

class TouchPoint : public DetailController {
public:
    FIELD(DetailController*, part);

    void onUpdate() override {
        if (touchedDown && !part->touchedDown) ToggleTouchToOther(part);
    }
};
