// The game of the RPG-7: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/furniture/folding_sight.h"
#include "core/mechanisms/takedown/screwed_part.h"
#include "weapons/rpg7/grenade.h"

class rpg7GameCtrl : public GameController {
public:
    FIELD(ClampedSight*, pgo7Obj);
    FIELD(FoldingSight*, sightRearObj);
    FIELD(FoldingSight*, sightFrontObj);
    FIELD(WorkingPin*, pinObj);               // locks the grip
    FIELD(SwungPart*, gripObj);               // with the trigger, the safety and the hammer
    FIELD(std::vector<WorkingPin*>, screws);  // of the plate
    FIELD(WorkingPin*, gripPlateObj);
    FIELD(ScrewedPart*, strikerCoverObj);
    FIELD(rpg7pg7*, pg7vlObj);
    FIELD(WorkingPin*, pg7tailObj);
    FIELD(rpg7pg7key*, pg7keyObj);
    FIELD(RailPart*, pg7capObj);
    FIELD(DoubleActionTrigger*, triggerObj);
    FIELD(SlidingSwitch*, safetyObj);
    FIELD(DoubleActionHammer*, hammerObj);
    // How far the hammer is held back, as a share of its turn: by the striker's cover, by how far that sticks
    // out, and by the grip, by how far that is open.
    FIELD(Curve, hammerOnCover);
    FIELD(Curve, hammerOnGrip);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeFiring();
    float coverSticksOut() const;
};
