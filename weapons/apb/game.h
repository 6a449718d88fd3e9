// The game of the silenced Stechkin: that of the plain one, with three parts and three steps more.
#pragma once

#include "core/mechanisms/takedown/turned_part.h"
#include "weapons/apb/accessories.h"
#include "weapons/aps/game.h"

class APBGameController : public APSGameController {
public:
    PART(TurnedPart*, objTrubka, "tube");        // tube around the barrel; it carries the recoil spring
    PART(LatchedPart*, objPriklad, "stock");     // stock
    PART(APB_glushak*, objGlushak, "silencer");  // silencer

protected:
    void describe() override;
};
