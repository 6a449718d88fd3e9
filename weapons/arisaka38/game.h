// The game of the Arisaka Type 38 rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/built_in_magazine.h"
#include "core/mechanisms/feeding/loading_port.h"
#include "core/mechanisms/furniture/accessories.h"
#include "core/mechanisms/furniture/cleaning_kit.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "weapons/arisaka38/bolt_cover.h"
#include "weapons/arisaka38/safety.h"

// The rules are all set through describe(), which follows these pointers directly, so the parts it
// uses must be set before it runs.
class Arisaka38GameCtrl : public GameController {
public:
    FIELD(SnapOnPart*, bayonetObj);
    PART(CleaningRod*, ramrodObj, "cleaningRod");
    // This is the floorplate, not a box of cartridges; those are in MagazineBulletsObj. Taking it
    // off empties the loading port.
    PART(HingedFloorplate*, magObj, "floorplate");
    PART(MagazineFollower*, magFollowerObj, "follower");
    PART(BuiltInMagazine*, MagazineBulletsObj, "cartridges");
    FIELD(StrikerSear*, searObj);
    FIELD(TurnBolt*, boltObj);
    FIELD(BoltStop*, boltStopObj);
    FIELD(arisaka38BoltCover*, boltCoverObj);
    FIELD(Striker*, strikerObj);
    FIELD(arisaka38Safety*, safetyObj);
    PART(RailPart*, springObj, "mainspring");
    PART(StripperClip*, clipObj, "stripperClip");
    // It has to be in before the floorplate goes on, and the bolt counts as obstructed without it.
    PART(LoadingPort*, BulletInserterObj, "loadingPort");

protected:
    void describe() override;

private:
    void describeBolt();
    void describeSteps();
    void describeTouch();
};
