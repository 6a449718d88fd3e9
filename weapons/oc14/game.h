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
    PART(ClampedSight*, opticsObj, "opticalSight");
    PART(LatchedPart*, gp25Obj, "launcher");
    PART(ReleaseButton*, gp25LockObj, "launcherLatch");
    PART(HingedPart*, handGuardObj, "handguard");
    PART(MuzzleDevice*, gp25MuzzleObj, "launcherMuzzle");  // goes with the launcher
    PART(SnapOnPart*, gripObj, "pistolGrip");
    PART(MuzzleDevice*, gripFrontObj, "frontGrip");
    FIELD(MuzzleDevice*, silencerObj);
    PART(LockLever*, gp25SightsObj, "launcherSight");  // folded while it is locked
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(FireSelector*, selectorObj);
    PART(LockLever*, stockObj, "buttPlate");  // the butt plate: behind it lies the end of the cover
    FIELD(ReceiverCover*, coverObj);
    PART(RecoilRod*, recoilObj, "recoilSpring");
    PART(LiftedCarrier*, slideObj, "boltCarrier");  // bolt carrier
    FIELD(RotatingBolt*, boltObj);
    FIELD(GasTube*, gasTubeObj);
    FIELD(SearedHammer*, hammerObj);
    PART(LimitedTrigger*, triggerGripObj, "gripTrigger");
    PART(oc14TriggerGP25*, triggerGP25Obj, "launcherTrigger");
    PART(oc14GP25Selector*, gp25SelectorObj, "launcherSelector");
    PART(oc14GP25Hammer*, gp25HammerObj, "launcherHammer");
    PART(oc14GP25VOG*, VOG25Obj, "grenade");          // grenade
    PART(ReleaseButton*, GP25RemoverObj, "ejector");  // pushes it off its catch

protected:
    void describe() override;

private:
    void describeSteps();
    void describeAction();
    void describeFrontEnds();
    void describeTouch();
};
