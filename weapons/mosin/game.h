// The game of the Mosin: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/built_in_magazine.h"
#include "core/mechanisms/feeding/loading_port.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/mechanisms/takedown/turned_part.h"
#include "core/parts/root_detail.h"
#include "weapons/mosin/bolt.h"
#include "weapons/mosin/cut_off.h"
#include "weapons/mosin/trigger.h"

class MosinGameCtrl : public GameController {
public:
    FIELD(RootDetail*, mosinRoot);
    FIELD(ClampedSight*, peScopeObj);
    FIELD(MuzzleDevice*, ramrodObj);  // screwed in like one
    FIELD(TurnedPart*, bayonetObj);
    FIELD(HingedFloorplate*, magazineObj);
    FIELD(MosinTrigger*, triggerObj);
    FIELD(StrikerSear*, searObj);
    FIELD(TurnBolt*, boltLeverObj);
    FIELD(RailPart*, boltGuideObj);  // the connector of bolt and head
    FIELD(TurnedPart*, boltHeadObj);
    FIELD(MosinBoltHammer*, boltHammerObj);  // cocking piece
    FIELD(MosinBoltFirepin*, boltFirepinObj);
    FIELD(RailPart*, boltSpringObj);
    FIELD(StripperClip*, ammoClipObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(MosinEjector*, ejectorObj);  // cut-off
    FIELD(BuiltInMagazine*, magBulletsObj);
    FIELD(LoadingPort*, BulletInserterObj);

protected:
    void describe() override;

private:
    void describeBolt();
    void describeLoading();
    void describeSteps();
    void describeTouch();
};
