// The game of the PPSh-41 submachine gun: its parts, and what is its own.
#pragma once

#include "core/mechanisms/takedown/touch_point.h"
#include "core/parts/root_detail.h"
#include "weapons/common/hinged_smg.h"

using PPSh41Upper = HingedReceiver;  // with the barrel; its rear end tips up
using PPSh41UpperLock = TouchPoint;
using PPSh41Magazine = BoxMagazine;
using PPSh41MagLocker = MagazineCatch;
using PPSh41MagBullets = CartridgeSet;
using PPSh41Bolt = LiftedBolt;
using PPSh41RecoilSpring = RailPart;
using PPSh41Trigger = OpenBoltTrigger;
using PPSh41Safety = SlidingSwitch;  // sits on the bolt's handle
using PPSh41BulletEmitter = FeedingEmmiter;

// A button under the receiver: it rests in a notch at either end of its slot, out of which it is drawn first.
class PPSh41Selector : public FireSelector {
public:
    enum State { medium = burst + 1 };

    FIELD(Object*, SingleBounds);  // from the notch into the slot
    FIELD(Object*, MultiBounds);
    FIELD(Object*, MediumBounds);  // along the slot, from single shots to automatic fire
    FIELD(Vec3, SingleAngle);
    FIELD(Vec3, MediumAngle);
    FIELD(Vec3, MultiAngle);

protected:
    void describe(Legs& legs) override;
};

class PPSh41GameCtrl : public HingedSmgCtrl {
public:
    FIELD(RootDetail*, PPSh41Root);
    FIELD(PPSh41Upper*, upperObj);
    FIELD(PPSh41UpperLock*, upperLockObj);
    FIELD(PPSh41MagLocker*, magLockerObj);
    FIELD(PPSh41Selector*, selectorObj);
    FIELD(Extractor*, extractorObj);
    FIELD(Object*, barrelObj);
    FIELD(Object*, magCoverObj);
    FIELD(Object*, latchObj);
    FIELD(Object*, disconnectorObj);

protected:
    void describe() override;
};
