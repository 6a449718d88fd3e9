// The game of the Mosin: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/built_in_magazine.h"
#include "core/mechanisms/feeding/loading_port.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/mechanisms/takedown/turned_part.h"
#include "weapons/mosin/bolt.h"
#include "weapons/mosin/cut_off.h"
#include "weapons/mosin/trigger.h"

class MosinGameCtrl : public GameController {
public:
    PART(ClampedSight*, peScopeObj, "opticalSight");
    PART(MuzzleDevice*, ramrodObj, "cleaningRod");  // screwed in like one
    FIELD(TurnedPart*, bayonetObj);
    PART(HingedFloorplate*, magazineObj, "floorplate");
    FIELD(MosinTrigger*, triggerObj);
    FIELD(StrikerSear*, searObj);
    PART(TurnBolt*, boltLeverObj, "bolt");
    PART(RailPart*, boltGuideObj, "connector");  // the connector of bolt and head
    FIELD(TurnedPart*, boltHeadObj);
    PART(MosinBoltHammer*, boltHammerObj, "cockingPiece");  // cocking piece
    PART(MosinBoltFirepin*, boltFirepinObj, "firingPin");
    PART(RailPart*, boltSpringObj, "mainspring");
    PART(StripperClip*, ammoClipObj, "stripperClip");
    PART(MosinEjector*, ejectorObj, "cutOff");  // cut-off
    PART(BuiltInMagazine*, magBulletsObj, "cartridges");
    PART(LoadingPort*, BulletInserterObj, "loadingPort");

protected:
    void describe() override;

private:
    void describeBolt();
    void describeLoading();
    void describeSteps();
    void describeTouch();
};
