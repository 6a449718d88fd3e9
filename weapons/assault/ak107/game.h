// The game of the AK-107: its parts, its steps and what must hold for each of
// them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/burst.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/parts/root_detail.h"
#include "weapons/assault/ak107/counter_slide.h"

using ak107DTK = MuzzleDevice;
using ak107Ramrod = CleaningRod;
using ak107Mag = BoxMagazine;
using ak107Stock = SideFoldingStock;
using ak107Case = CleaningKit;
using ak107CoverLock = LockLever;
using ak107CoverBack = ReceiverCover;
using ak107CoverFront = HingedPart;
using ak107Selector = FireSelector;
using ak107Recoil = RecoilRod;
using ak107Bolt = RotatingBolt;
using ak107Hammer = SearedHammer;
using ak107SearAuto = AutomaticSear;
using ak107Trigger = HookedTrigger;
using ak107BulletEmmiter = FeedingEmmiter;

// Derives straight from GameController and not from the AK's game, so it inherits none of that
// rifle's parts or rules: each part used here needs its own field. The fields are plain pointers
// and the class declares no destructor, so it doesn't free the parts.
class ak107GameCtrl : public GameController {
public:
    FIELD(RootDetail*, AK107Receiver);
    FIELD(ak107DTK*, dtkObj);        // muzzle brake
    FIELD(ak107Ramrod*, ramrodObj);  // cleaning rod
    FIELD(ak107Mag*, magObj);
    FIELD(MagazineCatch*, magLockObj);
    FIELD(ak107Stock*, stockObj);
    FIELD(ak107Case*, caseObj);  // cleaning kit
    FIELD(ak107CoverLock*, coverLockObj);
    FIELD(ak107CoverBack*, coverBackObj);
    FIELD(ak107CoverFront*, coverFrontObj);
    FIELD(ak107Selector*, selectorObj);
    // This block and the carrier have types of their own, while the bolt, hammer, trigger and
    // others are mere aliases of shared classes. A change to one of those shared classes reaches
    // the other rifles too.
    FIELD(ak107CounterSlideBlock*, counterSlideBlockObj);
    FIELD(ak107Recoil*, recoilObj);
    FIELD(ak107Slide*, slideObj);  // bolt carrier
    FIELD(ak107Bolt*, boltObj);
    FIELD(Extractor*, extractorObj);
    FIELD(ak107Hammer*, hammerObj);
    FIELD(ak107SearAuto*, searAutoObj);
    FIELD(ak107Trigger*, triggerObj);
    // There is no Disconnector among these fields, unlike in the AK's game, so the parts that act
    // on the hammer must be sought in the automatic sear, the trigger and this ratchet.
    FIELD(Burst*, ratchetObj);
    FIELD(RateReducer*, slowerObj);
    FIELD(StruckPin*, strikerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(ak107BulletEmmiter*, BulletEmmiterObj);
    FIELD(Object*, BarrelObj);
    FIELD(Object*, PlasticObj);         // handguard
    FIELD(float, unfoldingJolt, 0.5f);  // how far the stock that is freed pushes
                                        // in the trap of the cleaning kit

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    // These three split up the work of describe, which is the one that overrides the base class.
    void describeSteps();
    void describeTouch();
    void describeLooks();
};
