// The game of the PPS-43 submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/feeding_emmiter.h"
#include "core/mechanisms/folding_stock.h"
#include "core/mechanisms/hinged_receiver.h"
#include "core/mechanisms/magazine.h"
#include "core/mechanisms/open_bolt.h"
#include "core/mechanisms/rail_part.h"
#include "core/mechanisms/touch_point.h"
#include "core/parts/root_detail.h"

using pps43Stock = FoldingStock;
using pps43LowerRelease = TouchPoint;
using pps43Lower = HingedReceiver;  // carries all controls, and hangs on its front end when it is open
using pps43Magazine = BoxMagazine;
using pps43MagazineLock = MagazineCatch;
using pps43Trigger = OpenBoltTrigger;
using pps43Safety = SlidingSwitch;
using pps43Recoil = RailPart;
using pps43BulletEmmiter = FeedingEmmiter;

// In the open receiver it is drawn back to where its handle can leave the slot, and lifted out there.
class pps43Bolt : public OpenBolt {
public:
    enum Phase { uncovered = onSear + 1, lifting };

    FIELD(Object*, UncoveredBounds);  // from closed to where it can be lifted
    FIELD(Object*, LiftBounds);       // from there out of the receiver
    FIELD(Object*, DetachedBounds);
    FIELD(HingedReceiver*, lower);
    FIELD(float, frontBlockedAt);  // how far it can be drawn back with the safety on: from closed,
    FIELD(float, rearBlockedAt);   // and from the sear; as shares of its travel
    FIELD(const Clip*, soundIn1);
    FIELD(const Clip*, soundIn2);
    FIELD(const Clip*, soundOut1);
    FIELD(const Clip*, soundOut2);

protected:
    void describe(Legs& legs) override;
};

class pps43GameCtrl : public GameController {
public:
    FIELD(Material*, solidMaterial);
    FIELD(Material*, transparentMaterial);
    FIELD(Material*, transparentMaterial2);
    FIELD(RootDetail*, pps43Root);
    FIELD(pps43Stock*, stockObj);
    FIELD(pps43LowerRelease*, lowerReleaseObj);
    FIELD(pps43Lower*, lowerObj);
    FIELD(pps43Magazine*, magazineObj);
    FIELD(pps43MagazineLock*, magazineLockObj);
    FIELD(pps43Trigger*, triggerObj);
    FIELD(pps43Safety*, safetyObj);
    FIELD(pps43Bolt*, boltObj);
    FIELD(pps43Recoil*, recoilObj);
    FIELD(pps43BulletEmmiter*, BulletEmmiterObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(Extractor*, extractorObj);
    FIELD(Object*, BarrelObj);

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
