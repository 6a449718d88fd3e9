// The game of the Single Action Army: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/cylinder/gated_cylinder.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/push_rod.h"
#include "weapons/revolvers/coltsaa/hammer.h"

class coltsaaGameCtrl : public GameController {
public:
    FIELD(LockLever*, doorObj);
    FIELD(LatchedPart*, cylRodObj);
    FIELD(PushRod*, ejectorObj);
    FIELD(GatedCylinder*, cylObj);
    FIELD(coltsaaHammer*, hammerObj);
    FIELD(coltsaaTrigger*, triggerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(float, rodStop);  // there the ejector meets the cylinder, unless a chamber is before it

protected:
    void describe() override;
};
