// The trigger of the Mosin: its sear is the bolt stop as well.
#pragma once

#include "core/mechanisms/action/turn_bolt.h"
#include "core/mechanisms/fire_control/striker.h"
#include "core/mechanisms/fire_control/trigger.h"

// Held, it lets the bolt pass; drawn backwards, it takes a bolt along that has come up to it.
class MosinTrigger : public Trigger {
public:
    FIELD(TurnBolt*, bolt);
    FIELD(Striker*, cockingPiece);
    FIELD(Curve, curveOnBolt, kShare);  // how far a bolt that passes holds it back, by how far that is out

protected:
    Vec3 restAngle() const override;
    void afterOnUpdate() override;

private:
    void drawBolt();
};
