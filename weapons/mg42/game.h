// The game of the MG 42 machine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/action/roller_bolt.h"
#include "core/mechanisms/feeding/belt.h"
#include "core/mechanisms/feeding/feed_cover.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/furniture/bipod.h"
#include "core/mechanisms/takedown/falling_insert.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/parts/root_detail.h"
#include "weapons/mg42/action.h"

class mg42GameCtrl : public GameController {
public:
    FIELD(RootDetail*, mg42Root);
    FIELD(MuzzleDevice*, flashHiderObj);
    FIELD(FallingInsert*, gasBoosterObj);
    FIELD(WorkingPin*, gripPinObj);
    FIELD(HingedPart*, gripObj);
    FIELD(mg42BipodsRoot*, bipodsRootObj);
    FIELD(Bipod*, bipodsHeadObj);
    FIELD(BipodLeg*, legLObj);
    FIELD(BipodLeg*, legRObj);
    FIELD(FeedCover*, coverObj);
    FIELD(mg42FeedTray*, feedTrayObj);
    FIELD(WorkingPin*, coverPinObj);
    FIELD(TurnedPart*, stockObj);
    FIELD(mg42Buffer*, bufferObj);
    FIELD(mg42RecoilSpring*, recoilObj);
    FIELD(mg42CockingSlide*, cockingSlideObj);
    FIELD(mg42Slide*, slideObj);
    FIELD(mg42Barrel*, barrelObj);
    FIELD(RailPart*, barrelBushingObj);
    FIELD(LockLever*, barrelDoorObj);
    FIELD(RollerBolt*, boltObj);
    FIELD(FallingInsert*, boltLockerObj);
    FIELD(FallingInsert*, firingPinObj);
    FIELD(FallingInsert*, ejectorObj);
    FIELD(RailPart*, boltPusherObj);
    FIELD(FallingInsert*, ejectorBarObj);
    FIELD(OpenBoltTrigger*, triggerObj);
    FIELD(SlidingSwitch*, safetyObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(Belt*, beltObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeOrder();
    void describeAction();
};
