// Places at which a finger takes hold of another part: the catch of a receiver, the end of a pin, the handle
// of a bolt.
#pragma once

#include "core/parts/detail_controller.h"

// A part that passes the finger on to another one.
class HoldOnOther {
public:
    virtual ~HoldOnOther() = default;
    virtual DetailController* other() const = 0;
};

class TouchPoint : public DetailController, public HoldOnOther {
public:
    FIELD(DetailController*, part);

    DetailController* other() const override { return part; }
    void onUpdate() override {
        if (touchedDown && !part->touchedDown) ToggleTouchToOther(part);
    }
};
