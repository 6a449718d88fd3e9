// The game of the DP-27 light machine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/turned_part.h"
#include "core/parts/root_detail.h"
#include "weapons/machineguns/dp27/action.h"

using dp27Arrestor = MuzzleDevice;
using dp27GripLock = WorkingPin;
using dp27Grip = RailPart;  // the trigger housing with the butt
using dp27Trigger = OpenBoltTrigger;
using dp27Magazine = BoxMagazine;
using dp27MagLock = MagazineCatch;
using dp27MagBullets = CartridgeSet;
using dp27Barrel = TurnedPart;
using dp27BarrelLock = ReleaseButton;
using dp27GasAdjustor = WorkingPin;  // holds the gas tube
using dp27Piston = WorkingPin;       // the head on the carrier's rod
using dp27RecoilSpring = RailPart;
using dp27BipodRoot = RailPart;
using dp27BipodLock = WorkingPin;
using dp27DustCover = SlidingSwitch;  // open, or slid over where the pan feeds
using dp27Bolt = RailPart;
using dp27Firepin = RailPart;
using dp27BulletEmmiter = FeedingEmmiter;

// The case in the butt stays there when the weapon is taken apart.
class dp27Penal : public WorkingPin {
public:
    void onAllDetach() override { onAllAttach(); }
};

// What holds parts of the bipod together: the strap over the barrel, and the hook between the folded legs. It
// swings shut, to `toAngle`, as long as it may, and else open.
class dp27BipodClasp : public DetailFixed {
public:
    enum State { open, shut };

    FIELD(const Clip*, soundClose, nullptr);
    FIELD(const Clip*, soundOpen, nullptr);

    Condition mayShut;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOn(mayShut() ? shut : open); }
};

class DP27GameCtrl : public GameController {
public:
    FIELD(RootDetail*, dp27Root);
    FIELD(dp27Arrestor*, arrestorObj);
    FIELD(dp27Penal*, penalObj);
    FIELD(dp27GripLock*, gripLockObj);
    FIELD(dp27Grip*, gripObj);
    FIELD(dp27Trigger*, triggerObj);
    FIELD(dp27Magazine*, magazineObj);
    FIELD(dp27MagLock*, magLockObj);
    FIELD(dp27Barrel*, barrelObj);
    FIELD(dp27BarrelLock*, barrelLockObj);
    FIELD(dp27GasAdjustor*, gasAdjustorObj);
    FIELD(dp27GasTube*, gasTubeObj);
    FIELD(dp27BoltCarrier*, boltCarrierObj);
    FIELD(dp27BoltCarrierFixator*, boltCarrierFixator);
    FIELD(dp27Piston*, pistonObj);
    FIELD(dp27RecoilSpring*, recoilObj);
    FIELD(dp27BipodRoot*, bipodObj);
    FIELD(dp27BipodLock*, bipodLockObj);
    FIELD(FoldingLeg*, bipodLObj);
    FIELD(FoldingLeg*, bipodRObj);
    FIELD(dp27BipodClasp*, fixatorObj);  // between the legs
    FIELD(dp27BipodClasp*, upperObj);    // the strap
    FIELD(dp27DustCover*, dustCoverObj);
    FIELD(dp27Bolt*, boltObj);
    FIELD(Extractor*, extractorObj);
    FIELD(dp27Firepin*, firepinObj);
    FIELD(dp27BoltLocker*, boltLockerRObj);
    FIELD(dp27BoltLocker*, boltLockerLObj);
    FIELD(dp27BulletEmmiter*, BulletEmmiterObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(Object*, MagCoverObj);

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeOrder();
    void describeLooks();
    void describeBipod();
    Condition isSearInPlace() const;
};
