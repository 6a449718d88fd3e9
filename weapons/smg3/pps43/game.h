// The game of the PPS-43 submachine gun: its parts, and what is its own.
#pragma once

#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/touch_point.h"
#include "core/parts/root_detail.h"
#include "weapons/common/hinged_smg.h"

using pps43Stock = FoldingStock;
using pps43LowerRelease = TouchPoint;
using pps43Lower = HingedReceiver;  // carries all controls, and hangs on its front end when it is open
using pps43Magazine = BoxMagazine;
using pps43MagazineLock = MagazineCatch;
using pps43Trigger = OpenBoltTrigger;
using pps43Safety = SlidingSwitch;
using pps43Bolt = LiftedBolt;
using pps43Recoil = RailPart;
using pps43BulletEmmiter = FeedingEmmiter;

class pps43GameCtrl : public HingedSmgCtrl {
public:
    FIELD(RootDetail*, pps43Root);
    FIELD(pps43Stock*, stockObj);
    FIELD(pps43LowerRelease*, lowerReleaseObj);
    FIELD(pps43Lower*, lowerObj);
    FIELD(pps43MagazineLock*, magazineLockObj);
    FIELD(Extractor*, extractorObj);
    FIELD(Object*, BarrelObj);

protected:
    void describe() override;
};
