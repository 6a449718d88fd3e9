// The game of the Desert Eagle: its steps, its levers, and what fires it.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/double_action.h"
#include "weapons/deagle/barrel.h"

class DEagleGameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(TakeDownLever*, slideLockObj);
    FIELD(DEagleBarrel*, barrelObj);
    FIELD(RailSlide*, slideObj);
    FIELD(SlideInsert*, recoilObj);
    FIELD(RailPart*, pistonObj);
    FIELD(FireSelector*, safetyObj);
    FIELD(DoubleActionHammer*, hammerObj);
    FIELD(DoubleActionTrigger*, triggerObj);
    // So far the slide opens while the closed lever keeps the barrel out of its seat.
    FIELD(float, blockedTravel, kShare);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTakeDown();
    void describeSlide(const Condition& isOpen);
    void describeFireControl();
};
