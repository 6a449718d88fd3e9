// The game of the PB, the silenced pistol: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/action/tipping_slide.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "weapons/pb/cartridge.h"
#include "weapons/pb/silencer.h"
#include "weapons/pb/slide_lever.h"

class PBGameCtrl : public GameController {
public:
    FIELD(pbSilencer*, silencerObj);
    FIELD(LatchedPart*, silencerCoverObj);
    PART(ReleaseButton*, silencerCoverBtnObj, "silencerButton");
    FIELD(pbGasTube*, gasTubeObj);
    PART(RailPart*, gasTubeLockFObj, "frontRing");  // the rings before and behind the mesh
    PART(RailPart*, gasTubeLockBObj, "backRing");
    PART(RailPart*, gasTubeFilterObj, "mesh");  // the mesh
    PART(TriggerGuard*, triggerGuardObj, "guard");
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(LatchedPart*, gripObj);
    PART(ReleaseButton*, gripLockObj, "gripButton");
    PART(pbSlidePusher*, slidePusherObj, "slideLever");
    FIELD(TippingSlide*, slideObj);
    FIELD(RailPart*, recoilObj);
    FIELD(DoubleActionHammer*, hammerObj);
    FIELD(DoubleActionTrigger*, triggerObj);
    FIELD(DecockingSafety*, safetyObj);
    FIELD(SlideStop*, slideStopObj);

    // Whether the mesh and its rings are all off the barrel, or all on it.
    bool isBarrelBare() const;
    bool isBarrelDressed() const;

protected:
    void describe() override;

private:
    void describeSlide();
    void describeSleeves();
    void describeSteps();
    void describeTouch();
};
