// The game of the vz. 58 rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/striker_trigger.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/parts/root_detail.h"

class vz58GameCtrl : public GameController {
public:
    FIELD(RootDetail*, receiverObj);
    FIELD(BoxMagazine*, magObj);
    FIELD(TakeDownPin*, pinGasTubeObj);
    FIELD(TakeDownPin*, pinRecoilObj);  // holds the cover
    FIELD(HingedPart*, gasTubeObj);
    FIELD(GasPiston*, pistonObj);
    FIELD(HingedPart*, coverObj);       // carries the recoil spring and that of the striker
    FIELD(LiftedSlide*, slideObj);      // bolt carrier
    FIELD(RotatingBolt*, boltObj);      // this one only slides in its carrier;
    FIELD(RotatingBolt*, boltLockObj);  // what locks it hangs under it, and is lifted out of the receiver
    FIELD(Striker*, strikerObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(SearTrigger*, triggerObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(FeedingEmmiter*, BulletEmmiterObj);
    FIELD(SlideStop*, slideStopObj);

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeCover();
    void describeCarrier();
    void describeGasSystem();
};
