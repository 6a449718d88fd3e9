// The game of the PP-19 Bizon: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/covered_action.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/latched_part.h"

class pp19GameCtrl : public GameController {
public:
    FIELD(LiftedCarrier*, pp19SliderObj);  // bolt and carrier in one
    FIELD(SideFoldingStock*, pp19StockObj);
    FIELD(MuzzleDevice*, pp19MuzzleObj);
    FIELD(MuzzleDevice*, pp19SilencerObj);
    FIELD(ClampedSight*, pp19OpticsObj);
    FIELD(BoxMagazine*, pp19MagazineObj);
    FIELD(LatchedPart*, pp19HandGuardObj);
    FIELD(RecoilRod*, pp19RecoilObj);
    FIELD(ReceiverCover*, pp19RecieverCloserObj);
    FIELD(FireSelector*, SelectorObj);
    FIELD(HookedTrigger*, TriggerObj);
    FIELD(SearedHammer*, HammerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeFalling();
    void describeTouch();
};
