// The game of the OTs-14: its parts, its steps and what must hold for each of them. The works of the AKS-74U
// lie behind the trigger, and in front of it sits a grenade launcher, or a grip and what fits the bare
// muzzle.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/pull_sear.h"
#include "weapons/oc14/launcher.h"

// Lies where a rifle has its trigger. A rod leads there from the triggers in front: the one that is pulled
// farther counts.
class oc14SearFront : public HookedTrigger {
public:
    FIELD(SnapOnPart*, pistolGrip);
    FIELD(LimitedTrigger*, gripTrigger);
    FIELD(LatchedPart*, launcher);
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
    FIELD(ClampedSight*, opticsObj);
    FIELD(LatchedPart*, gp25Obj);
    FIELD(ReleaseButton*, gp25LockObj);
    FIELD(HingedPart*, handGuardObj);
    FIELD(MuzzleDevice*, gp25MuzzleObj);  // goes with the launcher
    FIELD(SnapOnPart*, gripObj);
    FIELD(MuzzleDevice*, gripFrontObj);
    FIELD(MuzzleDevice*, silencerObj);
    FIELD(LockLever*, gp25SightsObj);  // folded while it is locked
    FIELD(BoxMagazine*, magObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(LockLever*, stockObj);  // the butt plate: behind it lies the end of the cover
    FIELD(ReceiverCover*, coverObj);
    FIELD(RecoilRod*, recoilObj);
    FIELD(LiftedCarrier*, slideObj);  // bolt carrier
    FIELD(RotatingBolt*, boltObj);
    FIELD(GasTube*, gasTubeObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(LimitedTrigger*, triggerGripObj);
    FIELD(oc14TriggerGP25*, triggerGP25Obj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(oc14BulletEmmiter*, BulletEmmiterObj);
    FIELD(oc14GP25Selector*, gp25SelectorObj);
    FIELD(oc14GP25Hammer*, gp25HammerObj);
    FIELD(oc14GP25VOG*, VOG25Obj);          // grenade
    FIELD(ReleaseButton*, GP25RemoverObj);  // pushes it off its catch

protected:
    void describe() override;

private:
    void describeSteps();
    void describeAction();
    void describeFrontEnds();
    void describeTouch();
};
