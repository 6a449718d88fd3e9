// The game of the Luger P08.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/striker_trigger.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/mechanisms/takedown/winding_part.h"
#include "weapons/p08/toggle.h"

// Ties the pistol's parts into one controller for its rules and steps to refer to. Barrel, side
// plate, toggle, pin and the three striker parts are separate fields because each can be taken off
// by itself, and the tests reach them here to read their state.
class P08GameCtrl : public GameController {
public:
    // Scripts call this part "magazine", which the field's name doesn't give; the others go by
    // their field name without Obj, as in takedownLever.
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(RecoilingBarrel*, barrelObj);
    FIELD(LockLever*, takedownLeverObj);
    FIELD(p08Cover*, coverObj);
    FIELD(p08Toggle*, toggleObj);
    FIELD(WorkingPin*, togglePinObj);
    FIELD(Striker*, strikerObj);
    FIELD(RailPart*, strikerSpringObj);
    FIELD(WindingPart*, strikerStopObj);
    FIELD(SearTrigger*, triggerObj);
    FIELD(SafetyLever*, safetyObj);

protected:
    void describe() override;

private:
    void describeBarrel();
    void describeStriker();
    void describeSteps();
    void describeTouch();
};
