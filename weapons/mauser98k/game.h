// The game of the Karabiner 98k: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/built_in_magazine.h"
#include "core/mechanisms/feeding/loading_port.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "core/mechanisms/takedown/latched_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/mauser98k/striker.h"

class mauser98kGameCtrl : public GameController {
public:
    FIELD(SnapOnPart*, bayonetObj);
    PART(CleaningRod*, ramrodObj, "cleaningRod");
    FIELD(TurnBolt*, boltObj);
    PART(mauser98kSleeve*, boltHeadObj, "sleeve");
    PART(TurnedPart*, boltHammerObj, "cockingPiece");  // cocking piece
    FIELD(mauser98kStriker*, strikerObj);
    FIELD(StrikerSear*, searObj);
    FIELD(mauser98kSafety*, safetyObj);
    PART(RailPart*, springObj, "mainspring");
    PART(LatchedPart*, magObj, "floorplate");  // floorplate
    PART(ReleaseButton*, magLockObj, "floorplateCatch");
    PART(MagazineFollower*, magFollowerObj, "follower");
    PART(BuiltInMagazine*, MagazineBulletsObj, "cartridges");
    PART(StripperClip*, clipObj, "stripperClip");
    PART(LoadingPort*, BulletInserterObj, "loadingPort");

protected:
    void describe() override;

private:
    void describeBolt();
    void describeLoading();
    void describeSteps();
    void describeTouch();
};
