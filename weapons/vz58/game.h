// The game of the vz. 58 rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/action/lifted_slide.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/striker_trigger.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/hinged_receiver.h"

// A hand also pushes the striker forward: then it has nothing more to let go.
class vz58Trigger : public SearTrigger {
public:
    bool hasFreed(int leg) const override { return leg == pulled && !striker->isCocked; }
};

class vz58GameCtrl : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    PART(TakeDownPin*, pinGasTubeObj, "gasTubePin");
    PART(TakeDownPin*, pinRecoilObj, "recoilPin");  // holds the cover
    FIELD(HingedPart*, gasTubeObj);
    PART(GasPiston*, pistonObj, "gasPiston");
    FIELD(HingedPart*, coverObj);                 // carries the recoil spring and that of the striker
    PART(LiftedSlide*, slideObj, "boltCarrier");  // bolt carrier
    FIELD(RotatingBolt*, boltObj);                // this one only slides in its carrier;
    PART(RotatingBolt*, boltLockObj,
         "lockingPiece");  // what locks it hangs under it, and is lifted out of the receiver
    FIELD(Striker*, strikerObj);
    FIELD(FireSelector*, selectorObj);
    FIELD(SearTrigger*, triggerObj);
    PART(SlideStop*, slideStopObj, "boltCatch");

protected:
    void describe() override;

private:
    void describeSteps();
    void describeTouch();
    void describeCover();
    void describeCarrier();
    void describeGasSystem();
    Condition isCarrierHome() const;
};
