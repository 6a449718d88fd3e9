// The game of the PPS-43 submachine gun: its parts, and what is its own.
#pragma once

#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/touch_point.h"
#include "core/parts/root_detail.h"
#include "weapons/common/hinged_smg.h"

class pps43GameCtrl : public HingedSmgCtrl {
public:
    FIELD(RootDetail*, pps43Root);
    FIELD(FoldingStock*, stockObj);
    FIELD(TouchPoint*, lowerReleaseObj);
    FIELD(HingedReceiver*, lowerObj);  // carries all controls, and hangs on its front end when it is open
    FIELD(MagazineCatch*, magazineLockObj);
    FIELD(Extractor*, extractorObj);

protected:
    void describe() override;
};
