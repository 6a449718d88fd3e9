// Places at which a finger takes hold of another part: the catch of a receiver, the end of a pin, the handle
// of a bolt.
#pragma once

#include "core/parts/detail_controller.h"

class TouchPoint : public DetailController {
public:
    FIELD(DetailController*, part);

    DetailController* handsOnTo() const override { return part; }
    bool isCatch() const override { return true; }  // a finger on it can mean nothing else
    void onUpdate() override {
        if (touchedDown && !part->touchedDown) ToggleTouchToOther(part);
    }
};
