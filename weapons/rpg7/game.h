// The game of the RPG-7: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "core/mechanisms/furniture/folding_sight.h"
#include "core/mechanisms/takedown/screwed_part.h"
#include "weapons/rpg7/grenade.h"

class rpg7GameCtrl : public GameController {
public:
    PART(FoldingSight*, sightRearObj, "rearSight");
    PART(FoldingSight*, sightFrontObj, "frontSight");
    PART(WorkingPin*, pinObj, "gripPin");     // locks the grip
    FIELD(SwungPart*, gripObj);               // with the trigger, the safety and the hammer
    FIELD(std::vector<WorkingPin*>, screws);  // of the plate
    PART(WorkingPin*, gripPlateObj, "plate");
    FIELD(ScrewedPart*, strikerCoverObj);
    PART(rpg7pg7*, pg7vlObj, "grenade");
    PART(WorkingPin*, pg7tailObj, "tail");
    PART(rpg7pg7key*, pg7keyObj, "key");
    PART(RailPart*, pg7capObj, "cap");
    FIELD(DoubleActionTrigger*, triggerObj);
    FIELD(SlidingSwitch*, safetyObj);
    FIELD(DoubleActionHammer*, hammerObj);
    // How far the hammer is held back, as a share of its turn: by the striker's cover, by how far that sticks
    // out, and by the grip, by how far that is open.
    FIELD(Curve, hammerOnCover, kShare);
    FIELD(Curve, hammerOnGrip, kShare);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeFiring();
    float coverSticksOut() const;
};
