// The game of the silenced Stechkin: that of the plain one, with three parts and three steps more.
#pragma once

#include "core/mechanisms/takedown/turned_part.h"
#include "weapons/apb/accessories.h"
#include "weapons/aps/game.h"

class APBGameController : public APSGameController {
public:
    FIELD(TurnedPart*, objTrubka);    // tube around the barrel; it carries the recoil spring
    FIELD(LatchedPart*, objPriklad);  // stock
    FIELD(APB_glushak*, objGlushak);  // silencer

protected:
    void describe() override;
};
