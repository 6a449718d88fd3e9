// The game of the AKS-74U carbine: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/covered_action.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/parts/root_detail.h"

using aks74uSlide = LiftedCarrier;
using aks74uBolt = RotatingBolt;
using aks74uRecoil = RecoilRod;
using aks74uCover = ReceiverCover;  // hinged at its front end, it stays on
using aks74uGasTube = GasTube;
using aks74uSelector = FireSelector;
using aks74uTrigger = HookedTrigger;
using aks74uHammer = SearedHammer;
using aks74uBackSear = Disconnector;  // holds the hammer on single fire
using aks74uAutoSear = AutomaticSear;
using aks74uSlower = RateReducer;
using aks74uStriker = StruckPin;
using aks74uMag = BoxMagazine;
using aks74uBulletEmmiter = FeedingEmmiter;
using aks74uMuzzle = MuzzleDevice;
using aks74uOptics = ClampedSight;
using aks74uStock = SideFoldingStock;

// Stands on GameController alone, so nothing is shared with the AK's game except the classes
// behind the aliases. Two fields may have the same type and still be different parts, so a rule
// belongs to the field and not to the type.
class aks74uGameCtrl : public GameController {
public:
    FIELD(Material*, solidStuffMaterial);
    FIELD(RootDetail*, AKS74URoot);
    FIELD(aks74uStock*, ButtstockObj);
    // The booster and the silencer are both muzzle devices and exclude each other: the carbine's
    // test expects the silencer to be refused while the booster is on.
    FIELD(aks74uMuzzle*, ArrestorObj);  // muzzle booster
    FIELD(aks74uMuzzle*, PBS4Obj);      // silencer
    // While this sight is attached the cover under it must stay shut, as the carbine's test
    // expects.
    FIELD(aks74uOptics*, OpticsObj);
    FIELD(aks74uMag*, MagObj);
    FIELD(MagazineCatch*, MagLockObj);
    FIELD(aks74uCover*, CoverObj);
    FIELD(aks74uRecoil*, RecoilObj);
    FIELD(aks74uSelector*, SelectorObj);
    FIELD(aks74uSlide*, SlideObj);  // bolt carrier
    FIELD(aks74uBolt*, BoltObj);
    FIELD(Extractor*, ExtractorObj);
    FIELD(aks74uGasTube*, GasTubeObj);
    FIELD(aks74uTrigger*, TriggerObj);
    FIELD(aks74uHammer*, HammerObj);
    // This sear and the one below serve different settings of the selector: BackSearObj holds the
    // hammer on single fire, where one pull gives one shot.
    FIELD(aks74uAutoSear*, AutoSearObj);
    FIELD(aks74uBackSear*, BackSearObj);
    FIELD(aks74uStriker*, StrikerObj);  // firing pin
    FIELD(aks74uSlower*, SlowerObj);    // rate reducer
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(aks74uBulletEmmiter*, BulletEmmiterObj);
    FIELD(Object*, PBS4InnerObj);
    FIELD(Object*, BarrelObj);
    FIELD(Object*, HandWoodObj);
    FIELD(Object*, ReceiverInnerObj);
    FIELD(Object*, GasTubeWoodObj);

    void StartGame(GameMode mode) override;

protected:
    // Overrides the base's method; the private methods below divide its work.
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeLooks();
};
