// The game of the TT pistol: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/firing/bullet_fired.h"
#include "core/game/game_controller.h"
#include "core/mechanisms/feeding/extractor.h"
#include "weapons/pistols1/tt/barrel.h"
#include "weapons/pistols1/tt/firing_group.h"
#include "weapons/pistols1/tt/magazine.h"
#include "weapons/pistols1/tt/recoil_spring.h"
#include "weapons/pistols1/tt/slide.h"
#include "weapons/pistols1/tt/slide_stop.h"

// The parts reach one another through weapon() and these pointers: the hammer asks searObj whether
// it is caught and strikes firePinObj. They follow them without a null check, so the pointers must
// be set before the parts are updated.
class ttGameCtrl : public GameController {
public:
    FIELD(ttHammer*, hammerObj);
    FIELD(ttSlide*, slideObj);
    FIELD(ttBarrel*, barrelObj);
    FIELD(ttSlideStop*, slideStopObj);
    FIELD(ttSlideStopSpring*, slideStopSpringObj);
    FIELD(ttRecoilGuide*, recoilGuideObj);
    FIELD(ttBushing*, bushingObj);
    FIELD(ttMagazine*, magazineObj);
    FIELD(ttMagazineLock*, magazineLockObj);
    // The one cartridge under way. The magazine reads its state to learn whether the top cartridge
    // is waiting on the lips.
    FIELD(ttBulletEmmiter*, BulletEmmiterObj);
    FIELD(ttTrigger*, triggerObj);
    FIELD(ttFirePin*, firePinObj);
    FIELD(Extractor*, extractorObj);
    FIELD(ttSear*, searObj);
    FIELD(BulletFired*, bulletFiredObj);
    FIELD(ttDisconnector*, disconnectorObj);
    FIELD(ttHousing*, housingObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
};
