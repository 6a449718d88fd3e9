// The game of the PP-19 Bizon: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_carrier.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/latched_part.h"

class pp19GameCtrl : public GameController {
public:
    PART(LiftedCarrier*, pp19SliderObj, "boltCarrier");  // bolt and carrier in one
    PART(SideFoldingStock*, pp19StockObj, "strutStock");
    PART(MuzzleDevice*, pp19MuzzleObj, "muzzleBrake");
    PART(MuzzleDevice*, pp19SilencerObj, "silencer");
    PART(ClampedSight*, pp19OpticsObj, "opticalSight");
    PART(BoxMagazine*, pp19MagazineObj, "magazine");
    PART(LatchedPart*, pp19HandGuardObj, "handguard");
    PART(RecoilRod*, pp19RecoilObj, "recoilSpring");
    PART(ReceiverCover*, pp19RecieverCloserObj, "cover");
    FIELD(FireSelector*, SelectorObj);
    FIELD(HookedTrigger*, TriggerObj);
    FIELD(SearedHammer*, HammerObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeFalling();
    void describeTouch();
};
