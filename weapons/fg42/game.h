// The game of the FG 42 rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/bolt_handle.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/furniture/folding_sight.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/mechanisms/takedown/winding_part.h"
#include "core/parts/root_detail.h"
#include "weapons/fg42/parts.h"

class fg42GameCtrl : public GameController {
public:
    FIELD(RootDetail*, fg42Receiver);
    FIELD(FoldingSight*, objSightsRear);
    FIELD(FoldingSight*, objSightsFront);
    FIELD(FoldingLeg*, objBipodL);
    FIELD(FoldingLeg*, objBipodR);
    FIELD(MuzzleDevice*, objMuzzle);
    FIELD(BoxMagazine*, objMag);
    FIELD(fg42Bayonet*, objBayonet);
    FIELD(ReleaseButton*, objStockBtn);
    FIELD(LatchedPart*, objStock);
    FIELD(WindingPart*, objBuffer);
    FIELD(ClampedSight*, objOptics);
    FIELD(fg42Slide*, objSlide);
    FIELD(RailPart*, objRecoil);
    FIELD(BoltHandle*, objHandle);
    FIELD(RotatingBolt*, objBolt);
    FIELD(RailPart*, objStriker);
    FIELD(WindingPart*, objStrikerLock);
    FIELD(RailPart*, objStrikerPusher);
    FIELD(OpenBoltTrigger*, objTrigger);
    FIELD(fg42Selector*, objSelector);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeAction();
    void describeOrder();
};
