// The game of the Short Magazine Lee-Enfield: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/loading_port.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/selector.h"
#include "weapons/smle/bolt.h"

class smleGameCtrl : public GameController {
public:
    FIELD(BoxMagazine*, magObj);
    FIELD(TurnBolt*, boltLeverObj);
    FIELD(smleBoltHead*, boltHeadObj);
    FIELD(smleBoltHammer*, boltHammerObj);  // cocking piece
    FIELD(StrikerSear*, searObj);
    FIELD(FireSelector*, safetyObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(StripperClip*, clip1Obj);
    FIELD(StripperClip*, clip2Obj);
    FIELD(LoadingPort*, BulletInserterObj);

protected:
    void describe() override;

private:
    void describeBolt();
    void describeCocking();
    void describeLoading();
    void describeSteps();
    void describeTouch();
};
