// The game of the Beretta M9: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/double_action.h"
#include "core/mechanisms/magazine.h"
#include "core/mechanisms/rail_slide.h"
#include "core/mechanisms/slide_stop.h"
#include "core/parts/root_detail.h"

// describe() calls through some of these pointers at once, and its conditions read others again at
// each check, so the parts must be set before it runs and must outlive the conditions.
class BerettaM9_GameCtrl : public GameController {
public:
    FIELD(Material*, solidMaterial);
    FIELD(Material*, transparentMaterial);
    FIELD(Material*, transparentMaterial2);
    FIELD(RootDetail*, BerettaM9FrameObj);
    FIELD(BoxMagazine*, magObj);
    FIELD(MagazineCatch*, magLockObj);
    FIELD(RailSlide*, slideObj);
    // Being in counts towards an assembled pistol and towards the "slide on" step, so the slide
    // alone does not finish that step.
    FIELD(TakeDownLever*, slideLockObj);
    FIELD(SlideStop*, slideStopObj);
    FIELD(SlideInsert*, barrelObj);
    FIELD(SlideInsert*, recoilObj);
    FIELD(DoubleActionHammer*, hammerObj);
    FIELD(DoubleActionTrigger*, triggerObj);
    FIELD(DecockingSafety*, safetyObj);
    FIELD(StruckPin*, strikerObj);
    FIELD(Extractor*, extractorObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    void describeSteps();
    // Called from describe() after the base description; it sets when the hammer catches and
    // strikes and when the trigger is connected.
    void describeFireControl();
};
