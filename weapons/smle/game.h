// The game of the Short Magazine Lee-Enfield: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/loading_port.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_selector.h"
#include "weapons/smle/bolt.h"

class smleGameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    PART(TurnBolt*, boltLeverObj, "bolt");
    FIELD(smleBoltHead*, boltHeadObj);
    PART(smleBoltHammer*, boltHammerObj, "cockingPiece");  // cocking piece
    FIELD(StrikerSear*, searObj);
    FIELD(FireSelector*, safetyObj);
    PART(StripperClip*, clip1Obj, "stripperClip");
    PART(StripperClip*, clip2Obj, "stripperClip2");
    PART(LoadingPort*, BulletInserterObj, "loadingPort");

protected:
    void describe() override;

private:
    void describeBolt();
    void describeCocking();
    void describeLoading();
    void describeSteps();
    void describeTouch();
};
