// The game of the OTs-14: its parts, its steps and what must hold for each of them. The works of the AKS-74U
// lie behind the trigger, and in front of it sits a grenade launcher, or a grip and what fits the bare
// muzzle.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/pull_sear.h"
#include "core/parts/root_detail.h"
#include "weapons/assault4/oc14/launcher.h"

using oc14Optics = ClampedSight;
using oc14GP25 = LatchedPart;  // the launcher's body, with the grip
using oc14GP25Lock = LatchButton;
using oc14HandGuard = HingedPart;
using oc14Muzzle = MuzzleDevice;
using oc14Grip = SnapOnPart;
using oc14GP25Sights = LockLever;  // folded while it is locked
using oc14Mag = BoxMagazine;
using oc14Selector = FireSelector;
using oc14Stock = LockLever;  // the butt plate: behind it lies the end of the cover
using oc14Cover = ReceiverCover;
using oc14Recoil = RecoilRod;
using oc14Slide = LiftedCarrier;
using oc14Bolt = RotatingBolt;
using oc14GasTube = GasTube;
using oc14Hammer = SearedHammer;
using oc14SearAuto = AutomaticSear;
using oc14TriggerGrip = LimitedTrigger;
using oc14GP25Remover = LatchButton;

// Lies where a rifle has its trigger. A rod leads there from the triggers in front: the one that is pulled
// farther counts.
class oc14SearFront : public HookedTrigger {
public:
    FIELD(oc14Grip*, pistolGrip);
    FIELD(oc14TriggerGrip*, gripTrigger);
    FIELD(oc14GP25*, launcher);
    FIELD(oc14TriggerGP25*, launcherTrigger);

protected:
    void afterOnUpdate() override;
};

class oc14BulletEmmiter : public FeedingEmmiter {
public:
    FIELD(Object*, muzzle);  // carries the flash
    FIELD(std::vector<Object*>,
          flamePos);  // where it goes: at the end of each muzzle device, and without one

    void Fire() override;
};

class oc14GameCtrl : public GameController {
public:
    FIELD(RootDetail*, receiverObj);
    FIELD(oc14Optics*, opticsObj);
    FIELD(oc14GP25*, gp25Obj);
    FIELD(oc14GP25Lock*, gp25LockObj);
    FIELD(oc14HandGuard*, handGuardObj);
    FIELD(oc14Muzzle*, gp25MuzzleObj);  // goes with the launcher
    FIELD(oc14Grip*, gripObj);
    FIELD(oc14Muzzle*, gripFrontObj);
    FIELD(oc14Muzzle*, silencerObj);
    FIELD(oc14GP25Sights*, gp25SightsObj);
    FIELD(oc14Mag*, magObj);
    FIELD(MagazineCatch*, magLockObj);
    FIELD(oc14Selector*, selectorObj);
    FIELD(oc14Stock*, stockObj);
    FIELD(oc14Cover*, coverObj);
    FIELD(oc14Recoil*, recoilObj);
    FIELD(oc14Slide*, slideObj);  // bolt carrier
    FIELD(oc14Bolt*, boltObj);
    FIELD(Extractor*, extractorObj);
    FIELD(oc14GasTube*, gasTubeObj);
    FIELD(oc14Hammer*, hammerObj);
    FIELD(oc14SearAuto*, searAutoObj);
    FIELD(Disconnector*, searBackObj);  // holds the hammer on single fire
    FIELD(oc14SearFront*, searFrontObj);
    FIELD(RateReducer*, slowerObj);
    FIELD(StruckPin*, strikerObj);
    FIELD(oc14TriggerGrip*, triggerGripObj);
    FIELD(oc14TriggerGP25*, triggerGP25Obj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(oc14BulletEmmiter*, BulletEmmiterObj);
    FIELD(oc14GP25Selector*, gp25SelectorObj);
    FIELD(oc14GP25Hammer*, gp25HammerObj);
    FIELD(oc14GP25VOG*, VOG25Obj);            // grenade
    FIELD(oc14GP25Remover*, GP25RemoverObj);  // pushes it off its catch
    FIELD(Object*, BarrelObj);
    FIELD(Object*, SilencerCoreObj);

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeSteps();
    void describeAction();
    void describeFrontEnds();
    void describeTouch();
    void describeLooks();
};
