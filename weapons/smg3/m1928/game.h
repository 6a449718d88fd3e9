// The game of the M1928 submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/action/bolt_handle.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/parts/root_detail.h"
#include "weapons/smg3/m1928/actuator.h"
#include "weapons/smg3/m1928/drum.h"
#include "weapons/smg3/m1928/frame.h"

using m1928Stock = RailPart;
using m1928StockLock = ReleaseButton;
using m1928FrameLock = ReleaseButton;
using m1928MagazineBox = BoxMagazine;
using m1928MagazineBoxBullets = CartridgeSet;
using m1928MagazineBullets = CartridgeSet;  // of the drum
using m1928MagLock = MagazineCatch;
using m1928Recoil = RailPart;
using m1928BoltLocker = BoltHandle;  // both come off the actuator at one end of its travel
using m1928Bolt = BoltHandle;
using m1928BulletEmmiter = FeedingEmmiter;

// Ties together the parts of a weapon that takes two kinds of magazine. Many fields share a
// mechanism under different aliases, and an alias is no separate type, so it gives no protection
// against a wrong pointer.
class m1928GameCtrl : public GameController {
public:
    FIELD(RootDetail*, M1928Root);
    // A RailPart like RecoilObj, and the locks of stock and frame are both a ReleaseButton: each
    // pair can be swapped without a compile error.
    FIELD(m1928Stock*, StockObj);
    FIELD(m1928StockLock*, StockLockObj);
    FIELD(m1928Frame*, FrameObj);
    FIELD(m1928FrameLock*, FrameLockObj);
    // This and MagazineBoxObj stand for one place in a complete weapon, where either is enough. A
    // rule that asks for a magazine has to consider both pointers, or it fails with the other one
    // in.
    FIELD(m1928Magazine*, MagazineObj);
    FIELD(m1928MagazineBox*, MagazineBoxObj);
    FIELD(m1928MagLock*, MagLockObj);
    FIELD(m1928Recoil*, RecoilObj);
    FIELD(m1928Acturator*, ActuratorObj);
    // The same type as BoltObj, so a condition on the wrong one of the two still compiles.
    FIELD(m1928BoltLocker*, BoltLockerObj);
    FIELD(m1928Bolt*, BoltObj);
    FIELD(m1928FrameTrigger*, TriggerObj);
    FIELD(m1928FrameSafety*, SafetyObj);
    FIELD(m1928FrameSelector*, SelectorObj);
    FIELD(m1928BulletEmmiter*, BulletEmmiterObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(Extractor*, extractorObj);
    FIELD(Object*, barrelObj);
    FIELD(Object*, gripObj);
    FIELD(Object*, frontGripObj);
    FIELD(Object*, drumCoverObj);

    // An override, so it also runs when the game is started through a GameController pointer.
    void StartGame(GameMode mode) override;

protected:
    void describe() override;
    // Either magazine will do.
    bool CheckAllAttached() override;

private:
    void describeSteps();
    void describeTouch();
    void describeLooks();
};
