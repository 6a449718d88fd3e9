// The game of the AKS-74U carbine: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/covered_action.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/folding_stock.h"

class aks74uGameCtrl : public GameController {
public:
    FIELD(SideFoldingStock*, ButtstockObj);
    FIELD(MuzzleDevice*, ArrestorObj);  // muzzle booster
    FIELD(MuzzleDevice*, PBS4Obj);      // silencer
    FIELD(ClampedSight*, OpticsObj);
    FIELD(BoxMagazine*, MagObj);
    FIELD(ReceiverCover*, CoverObj);  // hinged at its front end, it stays on
    FIELD(RecoilRod*, RecoilObj);
    FIELD(FireSelector*, SelectorObj);
    FIELD(LiftedCarrier*, SlideObj);  // bolt carrier
    FIELD(RotatingBolt*, BoltObj);
    FIELD(GasTube*, GasTubeObj);
    FIELD(HookedTrigger*, TriggerObj);
    FIELD(SearedHammer*, HammerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
