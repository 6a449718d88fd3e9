// The game of the AKS-74U carbine: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_carrier.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/folding_stock.h"

class aks74uGameCtrl : public GameController {
public:
    PART(SideFoldingStock*, ButtstockObj, "strutStock");
    PART(MuzzleDevice*, ArrestorObj, "booster");  // muzzle booster
    PART(MuzzleDevice*, PBS4Obj, "silencer");     // silencer
    PART(ClampedSight*, OpticsObj, "opticalSight");
    PART(BoxMagazine*, MagObj, "magazine");
    FIELD(ReceiverCover*, CoverObj);  // hinged at its front end, it stays on
    PART(RecoilRod*, RecoilObj, "recoilSpring");
    FIELD(FireSelector*, SelectorObj);
    PART(LiftedCarrier*, SlideObj, "boltCarrier");  // bolt carrier
    FIELD(RotatingBolt*, BoltObj);
    FIELD(GasTube*, GasTubeObj);
    FIELD(HookedTrigger*, TriggerObj);
    FIELD(SearedHammer*, HammerObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
