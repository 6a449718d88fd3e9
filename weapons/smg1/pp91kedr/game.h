// The game of the PP-91 Kedr submachine gun: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/touch_point.h"
#include "core/parts/root_detail.h"
#include "weapons/smg1/pp91kedr/parts.h"

using pp91Magazine = BoxMagazine;
using pp91Stock = FoldingStock;
using pp91Slide = LiftedSlide;
using pp91Recoil = HingedPart;        // its front end stays in the bolt while the rear is lifted
using pp91TriggerGroup = HingedPart;  // comes out at the top
using pp91Trigger = HookedTrigger;
using pp91BulletEmmiter = FeedingEmmiter;

class pp91kedr_GameCtrl : public GameController {
public:
    FIELD(RootDetail*, pp91kedrReceiver);
    FIELD(pp91Magazine*, magObj);
    FIELD(MagazineCatch*, magLockObj);
    FIELD(pp91Stock*, stockObj);
    FIELD(pp91Cover*, coverObj);
    FIELD(TouchPoint*, coverLockObj);
    FIELD(pp91Recoil*, recoilObj);
    FIELD(pp91Slide*, slideObj);
    FIELD(pp91Selector*, selectorObj);
    FIELD(pp91TriggerGroup*, triggerAssemblyObj);
    FIELD(TouchPoint*, triggerAssemblyHoldObj);
    FIELD(SearedHammer*, hammerObj);
    FIELD(pp91Trigger*, triggerObj);
    FIELD(Disconnector*, disconnectorObj);
    FIELD(AutomaticSear*, autoSearObj);
    FIELD(StruckPin*, strikerObj);
    FIELD(Extractor*, extractorObj);
    FIELD(SlideStop*, slideStopObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(pp91BulletEmmiter*, BulletEmmiterObj);
    FIELD(Object*, BarrelObj);

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeLooks();
    void describeAction();
    void describeOrder();
};
