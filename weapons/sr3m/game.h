// The game of the SR-3M: that of the VSS, with a stock that folds. Its sight and silencer are there only in
// games with shots.
#pragma once

#include "core/mechanisms/furniture/folding_stock.h"
#include "weapons/vss/game.h"

class SR3MGameController : public VSSGameController {
public:
    PART(SideFoldingStock*, stock2Obj, "strutStock");
    FIELD(Vec3, besideDrawnSightAngle);  // the stock folds no farther beside a sight on its way off

protected:
    void describe() override;

private:
    void describeSteps();
    void describeStock();
};
