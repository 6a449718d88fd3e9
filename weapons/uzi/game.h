// The game of the Uzi submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/mechanisms/takedown/screwed_part.h"
#include "weapons/uzi/bolt.h"
#include "weapons/uzi/furniture.h"

class uziGameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    PART(ScrewedPart*, barrelScrewObj, "barrelNut");
    FIELD(ScrewedBarrel*, barrelObj);
    FIELD(HingedPart*, coverObj);
    PART(uziSlide*, slideObj, "bolt");
    FIELD(WorkingPin*, lowerPinObj);
    FIELD(RailPart*, lowerObj);                  // the grip with all controls
    PART(RailPart*, recoilObj, "recoilSpring");  // sits in the bolt, and comes out of the weapon with it
    PART(uziChargeLever*, chargeLeverObj, "chargingHandle");
    FIELD(uziSelector*, selectorObj);
    FIELD(OpenBoltTrigger*, triggerObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
